/*
 * Works in two steps: submitting the first form requests a challenge for the existing factor, and
 * the stored result then switches the dialog to the form for the code.
 */
import { useState } from 'react';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import type { DialogProps } from './dialogParts';
import { PhoneFactorCode, type SentCode } from './PhoneFactorCode';

/** Activates a phone that was added earlier as a second factor, by a new code. */
export function ResumePhoneFactorDialog({ factorId, ...dialog }: DialogProps & { factorId: string }) {
  const [sent, setSent] = useState<SentCode | null>(null);
  if (sent) return <PhoneFactorCode sent={sent} {...dialog} />;
  return (
    <FormStep
      intro="لإكمال التفعيل سنرسل رمزًا جديدًا عبر واتساب إلى رقم الهاتف الذي أُدخل لهذه الطريقة."
      submitLabel="إرسال رمز التحقق"
      submitTestID="resume-phone-mfa"
      onSubmit={async () => {
        const { data, error } = await supabase$.peek().auth.mfa.challenge({ factorId });
        if (error) return { [FORM_ERROR]: explainAuthError(error) };
        // The challenge ID has to go along with the code when it is verified. `phone` is left out
        // because only the factor's ID is known here, so the next form speaks of "your phone"
        // without a number.
        setSent({ factorId, challengeId: data.id });
        return undefined;
      }}
    >
      {null}
    </FormStep>
  );
}
