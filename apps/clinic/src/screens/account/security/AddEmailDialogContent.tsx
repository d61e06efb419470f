/*
 * Takes a new address through three steps held in one state value: entering it, entering the code
 * sent to it, and a closing message. The address travels inside the step itself, so the code is
 * checked against the same folded address that the update was requested for. A form moves the
 * dialog on once the auth service accepts its request, while a refusal comes back as an error on
 * the field and leaves the step as it was. The parent hears of the success only when the closing
 * message is dismissed.
 */
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { useState } from 'react';
import { CODE_LENGTH, CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { FormBody, UNEXPECTED } from '#/components/forms/fieldKit/FormStep';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useLocale } from '#/library/locale/LocaleProvider';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import { gendered, pickForReader, type ReaderGender } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { type DialogProps, SuccessView } from './dialogParts';
import { isConfirmedAlready } from './isConfirmedAlready';

const COPY = {
  enterIntro: gendered(
    'أدخل البريد الإلكتروني الذي تريد إضافته كطريقة تسجيل دخول إضافية.',
    'أدخلي البريد الإلكتروني الذي تريدين إضافته كطريقة تسجيل دخول إضافية.',
  ),
  enterPlaceholder: gendered('أدخل البريد الإلكتروني', 'أدخلي البريد الإلكتروني'),
  verifyIntro: gendered('أدخل رمز التحقق المرسل إلى', 'أدخلي رمز التحقق المرسل إلى'),
  codePlaceholderPrefix: gendered('أدخل الرمز المكون من', 'أدخلي الرمز المكون من'),
  verifyButton: gendered('تحقق وأضف البريد', 'تحققي وأضيفي البريد'),
};

type FormProps = { copy: Readonly<Record<keyof typeof COPY, string>> };

/**
 * The address exists only in the verify step, so the type checker rejects a code form that has
 * none.
 */
type Step = { name: 'enter' } | { name: 'verify'; email: string } | { name: 'success' };

/** Adds an e-mail address to an account that has none, confirmed by a single code. */
export function AddEmailDialogContent({ onClose, onSuccess, gender }: DialogProps & { gender?: ReaderGender }) {
  const [step, setStep] = useState<Step>({ name: 'enter' });
  // Called even if a gender is passed in, because hooks must run in the same order on each render.
  // The prop wins; null or undefined falls back to this value.
  const ownGender = useReaderGender();
  const copy = pickForReader(COPY, gender ?? ownGender);
  const { auth } = supabase$.peek();

  if (step.name === 'success') {
    return (
      <SuccessView
        title="تمت إضافة البريد الإلكتروني"
        text="يمكنك الآن استخدام البريد الإلكتروني لتسجيل الدخول."
        onClose={() => {
          // Runs on dismissal and not when the code is accepted, so the parent can't replace the
          // dialog before the message has been read.
          onSuccess();
          onClose();
        }}
      />
    );
  }
  if (step.name === 'verify') {
    const { email } = step;
    // Both forms sit at the same place in the tree, so without different keys React would keep the
    // first form's state for the second one.
    return (
      <EnhancedForm
        key="verify"
        failure={UNEXPECTED}
        onSubmit={async ({ code }) => {
          const { error } = await auth.verifyOtp({ type: 'email_change', email, token: readCode(code) });
          // An error is passed over if the address turns out to be confirmed already, since a code
          // that has done its work is refused the second time. Otherwise the message is returned
          // under the field's name, which is how the form shows it at that field.
          if (error && !(await isConfirmedAlready(error, step))) return { code: explainAuthError(error) };
          setStep({ name: 'success' });
          return undefined;
        }}
      >
        <VerifyEmailCodeForm copy={copy} email={email} />
      </EnhancedForm>
    );
  }
  return (
    <EnhancedForm
      key="enter"
      failure={UNEXPECTED}
      onSubmit={async (values) => {
        // Folded once, before the request, so that the request and the later code check use an
        // identical spelling.
        const email = foldEmail(values.email);
        const { error } = await auth.updateUser({ email });
        if (error) return { email: explainAuthError(error) };
        setStep({ name: 'verify', email });
        return undefined;
      }}
    >
      <EmailEntryForm copy={copy} />
    </EnhancedForm>
  );
}

const EmailEntryForm = ({ copy }: FormProps) => (
  <FormBody intro={copy.enterIntro} submitLabel="إرسال رمز التحقق" submitTestID="send-email-code">
    <TextField<{ email: string }>
      name="email"
      label="البريد الإلكتروني"
      placeholder={copy.enterPlaceholder}
      inputMode="email"
      autoCapitalize="none"
      autoComplete="email"
      validate={required}
      autoFocus
      testID="add-email-input"
    />
  </FormBody>
);

function VerifyEmailCodeForm({ copy, email }: FormProps & { email: string }) {
  // The number of digits in the placeholder goes through the locale's formatter, so it appears in
  // the numerals of the reader's locale.
  const { numberFormatter } = useLocale();
  return (
    <FormBody
      intro={copy.verifyIntro}
      contact={<SensitiveText className="text-sm">{email}</SensitiveText>}
      submitLabel={copy.verifyButton}
      submitTestID="verify-email"
    >
      <CodeField<{ code: string }>
        name="code"
        placeholder={`${copy.codePlaceholderPrefix} ${numberFormatter.format(CODE_LENGTH)} أرقام`}
        testID="email-verify-code-input"
      />
    </FormBody>
  );
}
