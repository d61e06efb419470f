import { useState } from 'react';
import { CodeField, readCode } from '../../../components/forms/fieldKit/CodeField';
import { FORM_ERROR } from '../../../components/forms/fieldKit/EnhancedForm';
import { TextField } from '../../../components/forms/fieldKit/textFields';
import { required } from '../../../components/forms/validators';
import { PhoneNumber } from '../../../components/phone/PhoneNumber';
import { explainAuthError } from '../../../library/session/explainAuthError';
import { supabase$ } from '../../../library/session/supabase';
import { verifyFactor } from '../../../library/session/verifyFactor';
import { type DialogProps, FormStep, OtherSessionsNote } from './dialogParts';

type Values = { friendlyName: string; phone: string; code: string };
type Sent = { factorId: string; challengeId: string; phone: string };

/** Adds a phone as a second factor: codes are sent to it when its owner signs in. */
export function SetupPhoneFactorDialog({ onClose, onSuccess }: DialogProps) {
  const [sent, setSent] = useState<Sent | null>(null);
  const { mfa } = supabase$.peek().auth;

  if (sent) {
    const { phone, ...challenge } = sent;
    return (
      <FormStep
        key="verify"
        intro="أدخل الرمز المرسل إلى"
        contact={<PhoneNumber value={phone} className="text-sm" />}
        submitLabel="تفعيل"
        submitTestID="activate-phone-mfa"
        onCancel={onClose}
        onSubmit={async ({ code }) => {
          const error = await verifyFactor({ ...challenge, code: readCode(code) });
          if (error) return { [FORM_ERROR]: explainAuthError(error) };
          onSuccess();
          onClose();
          return undefined;
        }}
      >
        <CodeField<Values> name="code" testID="phone-mfa-code-input" />
        <OtherSessionsNote />
      </FormStep>
    );
  }
  return (
    <FormStep
      key="phone"
      intro="أدخل رقم الهاتف الذي سيتم إرسال رمز التحقق إليه عبر واتساب عند تسجيل الدخول"
      submitLabel="إرسال رمز التحقق"
      submitTestID="enroll-phone-mfa"
      onCancel={onClose}
      onSubmit={async ({ phone, friendlyName }) => {
        const enrolled = await mfa.enroll({ factorType: 'phone', phone, friendlyName: friendlyName || undefined });
        if (enrolled.error) return { phone: explainAuthError(enrolled.error) };
        onSuccess();
        const factorId = enrolled.data.id;
        const challenge = await mfa.challenge({ factorId });
        if (challenge.error) return { [FORM_ERROR]: explainAuthError(challenge.error) };
        setSent({ factorId, challengeId: challenge.data.id, phone });
        return undefined;
      }}
    >
      <TextField<Values>
        name="friendlyName"
        label="اسم الطريقة"
        placeholder="مثال: هاتفي الشخصي"
        testID="phone-mfa-friendly-name"
      />
      <TextField<Values>
        name="phone"
        label="رقم الهاتف"
        placeholder="أدخل رقم الهاتف"
        inputMode="tel"
        isLeftToRight
        autoComplete="tel"
        validate={required}
        testID="phone-mfa-input"
      />
    </FormStep>
  );
}
