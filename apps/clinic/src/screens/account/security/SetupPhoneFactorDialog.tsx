import { normalizePhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import { useState } from 'react';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { OwnPhoneField } from '#/components/forms/fieldKit/phoneFields';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { explainAuthError } from '#/library/session/explainAuthError';
import { changeWithStepUp } from '#/library/session/stepUp';
import { supabase$ } from '#/library/session/supabase';
import { type DialogProps, TO_ADD_FACTOR } from './dialogParts';
import { PhoneFactorCode, type SentCode } from './PhoneFactorCode';

type Values = { friendlyName: string; phone: string };

/** Adds a phone as a second factor, to which a code is sent at each sign-in. */
export function SetupPhoneFactorDialog(dialog: DialogProps) {
  const [sent, setSent] = useState<SentCode | null>(null);
  const country = useHomeCountry();
  const { mfa } = supabase$.peek().auth;

  if (sent) return <PhoneFactorCode sent={sent} {...dialog} />;
  return (
    <FormStep
      intro="أدخل رقم الهاتف الذي سيتم إرسال رمز التحقق إليه عبر واتساب عند تسجيل الدخول"
      submitLabel="إرسال رمز التحقق"
      submitTestID="enroll-phone-mfa"
      onSubmit={async ({ friendlyName, ...typed }) => {
        const phone = normalizePhoneToE164(typed.phone, country);
        const details = { factorType: 'phone', phone, friendlyName: friendlyName || undefined } as const;
        const enrolled = await changeWithStepUp(() => mfa.enroll(details), TO_ADD_FACTOR);
        if (enrolled.error) return { phone: explainAuthError(enrolled.error) };
        dialog.onSuccess();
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
        isOptional
        placeholder="مثال: هاتفي الشخصي"
        testID="phone-mfa-friendly-name"
      />
      <OwnPhoneField<Values> name="phone" label="رقم الهاتف" testID="phone-mfa-input" />
    </FormStep>
  );
}
