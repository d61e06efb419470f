/*
 * Verifies a phone number for signing in, then looks after the second factor that may still use
 * the former number. The steps run from entry to code, and from there either to moving that factor
 * or straight to the closing message. Each step carries what the next one needs, so the normalized
 * number is the same in the request, the code check and the move. The parent is told as soon as
 * the code is accepted, before the optional move begins.
 */
import { normalizePhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import { useState } from 'react';
import { CODE_LENGTH, CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { PhoneNumberField } from '#/components/forms/fieldKit/phoneFields';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import type { SecondFactor } from '#/library/session/usePhoneEnding';
import { gendered, pickForReader } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { type DialogProps, SuccessView } from './dialogParts';
import { isConfirmedAlready } from './isConfirmedAlready';
import { findLeftBehind, MovePhoneFactor } from './MovePhoneFactor';

const COPY = {
  enterIntro: gendered(
    'أدخل رقم الهاتف الذي تريد إضافته كطريقة تسجيل دخول إضافية.',
    'أدخلي رقم الهاتف الذي تريدين إضافته كطريقة تسجيل دخول إضافية.',
  ),
  verifyIntro: gendered('أدخل رمز التحقق المرسل إلى', 'أدخلي رمز التحقق المرسل إلى'),
  codePlaceholderPrefix: gendered('أدخل الرمز المكون من', 'أدخلي الرمز المكون من'),
  verifyButton: gendered('تحقق وأضف الهاتف', 'تحققي وأضيفي الهاتف'),
};

type Values = { phone: string; code: string };

type Step =
  | { name: 'enter' }
  | { name: 'verify'; phone: string }
  | { name: 'moveFactor'; phone: string; factor: SecondFactor }
  | { name: 'success' };

/**
 * The current number comes without its leading plus; the comparison in the entry step adds it.
 */
type Props = DialogProps & { present: string; factors: readonly SecondFactor[] };

/** Adds a phone number for signing in, or replaces the current one, `present`. */
export function AddPhoneDialog({ onClose, onSuccess, present, factors }: Props) {
  const [step, setStep] = useState<Step>({ name: 'enter' });
  const copy = pickForReader(COPY, useReaderGender());
  const { numberFormatter } = useLocale();
  const country = useHomeCountry();
  const { auth } = supabase$.peek();

  if (step.name === 'success') {
    return (
      <SuccessView title="تمت إضافة رقم الهاتف" text="يمكنك الآن استخدام رقم الهاتف لتسجيل الدخول." onClose={onClose} />
    );
  }
  // Spreading the step hands over its number and its factor, which exist only in this variant.
  if (step.name === 'moveFactor') return <MovePhoneFactor {...step} onClose={onClose} onSuccess={onSuccess} />;
  if (step.name === 'verify') {
    return (
      <FormStep
        key="verify"
        intro={copy.verifyIntro}
        contact={<PhoneNumber value={step.phone} className="text-sm" />}
        submitLabel={copy.verifyButton}
        submitTestID="verify-phone"
        onSubmit={async ({ code }) => {
          // The number must be the one that the update was requested with, which is why it is read
          // from the step and not from the form.
          const { error } = await auth.verifyOtp({ type: 'phone_change', phone: step.phone, token: readCode(code) });
          if (error && !(await isConfirmedAlready(error, step))) return { code: explainAuthError(error) };
          // When the number changes from one ending in 1111 to one ending in 2222, a verified
          // phone factor ending in 1111 is left behind. Nothing is found if another factor already
          // ends in 2222, or if the only match was never activated.
          const factor = findLeftBehind(factors, { former: present, phone: step.phone });
          // The sign-in number has changed by now, whatever becomes of the factor, so the parent
          // is told before the move is offered. Waiting for the move would leave it with the
          // former number if the user closed the dialog there.
          onSuccess();
          setStep(factor ? { name: 'moveFactor', phone: step.phone, factor } : { name: 'success' });
          return undefined;
        }}
      >
        <CodeField<Values>
          name="code"
          placeholder={`${copy.codePlaceholderPrefix} ${numberFormatter.format(CODE_LENGTH)} أرقام`}
          testID="phone-verify-code-input"
        />
      </FormStep>
    );
  }
  return (
    <FormStep
      key="enter"
      intro={copy.enterIntro}
      submitLabel="إرسال رمز التحقق"
      submitTestID="send-phone-code"
      onSubmit={async (typed) => {
        // Normalizing comes first so that different spellings of one number compare as equal. With
        // 963944111111 as the current number, any input that normalizes to +963944111111 stops
        // here with a message on the field.
        const phone = normalizePhoneToE164(typed.phone, country);
        // The server sends no code for the current number.
        if (phone === `+${present}`) return { phone: 'هذا هو رقم هاتفك الحالي.' };
        const { error } = await auth.updateUser({ phone });
        if (error) return { phone: explainAuthError(error) };
        setStep({ name: 'verify', phone });
        return undefined;
      }}
    >
      <PhoneNumberField<Values> name="phone" isMobile label="رقم الهاتف" autoFocus testID="add-phone-input" />
    </FormStep>
  );
}
