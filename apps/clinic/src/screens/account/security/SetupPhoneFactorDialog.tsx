/*
 * Collects a phone number and an optional name, enrols the number through `addPhoneFactor`, and
 * then hands over to `PhoneFactorCode` for the code that was sent. Refusals stay in the form, as
 * errors of the phone field or of the whole form.
 */
import { normalizePhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import { useState } from 'react';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { PhoneNumberField } from '#/components/forms/fieldKit/phoneFields';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { explainAuthError } from '#/library/session/explainAuthError';
import { addPhoneFactor } from './addPhoneFactor';
import type { DialogProps } from './dialogParts';
import { PhoneFactorCode, type SentCode } from './PhoneFactorCode';

type Values = { friendlyName: string; phone: string };

/** Adds a phone as a second factor, to which a code is sent at each sign-in. */
export function SetupPhoneFactorDialog(dialog: DialogProps) {
  // Null while the form is shown. Once set, it replaces the form with the code step, which needs
  // the ids of the factor and the challenge.
  const [sent, setSent] = useState<SentCode | null>(null);
  const country = useHomeCountry();

  if (sent) return <PhoneFactorCode sent={sent} {...dialog} />;
  return (
    <FormStep
      intro="أدخل رقم الهاتف الذي سيتم إرسال رمز التحقق إليه عبر واتساب عند تسجيل الدخول"
      submitLabel="إرسال رمز التحقق"
      submitTestID="enroll-phone-mfa"
      onSubmit={async ({ friendlyName, ...typed }) => {
        const phone = normalizePhoneToE164(typed.phone, country);
        // An empty name becomes undefined, so that no empty string is enrolled as the name.
        const added = await addPhoneFactor(phone, friendlyName || undefined);
        // Runs before the result is checked: if enrolling worked but sending the code failed, the
        // account has a new unverified factor that the page must load.
        dialog.onSuccess();
        if (!('sent' in added)) {
          return { [added.isNumberRefused ? 'phone' : FORM_ERROR]: explainAuthError(added.error) };
        }
        setSent(added.sent);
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
      <PhoneNumberField<Values> name="phone" isMobile label="رقم الهاتف" testID="phone-mfa-input" />
    </FormStep>
  );
}
