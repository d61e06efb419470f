import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { explainAuthError } from '#/library/session/explainAuthError';
import { verifyFactor } from '#/library/session/verifyFactor';
import { type DialogProps, OtherSessionsNote } from './dialogParts';

export type SentCode = {
  factorId: string;
  challengeId: string;
  /** Absent for a factor that was added earlier, whose number the server doesn't tell. */
  phone?: string;
};

/** Asks for the first code that was sent to the phone of a new second factor, which activates it. */
export const PhoneFactorCode = ({ sent, onClose, onSuccess }: DialogProps & { sent: SentCode }) => {
  const { phone, ...challenge } = sent;
  return (
    <FormStep
      intro={phone ? 'أدخل الرمز المرسل عبر واتساب إلى' : 'أدخل الرمز المرسل إلى هاتفك عبر واتساب'}
      contact={phone && <PhoneNumber value={phone} className="text-sm" />}
      submitLabel="تفعيل"
      submitTestID="activate-phone-mfa"
      onSubmit={async ({ code }) => {
        const error = await verifyFactor({ ...challenge, code: readCode(code) });
        if (error) return { [FORM_ERROR]: explainAuthError(error) };
        onSuccess();
        onClose();
        return undefined;
      }}
    >
      <CodeField<{ code: string }> name="code" testID="phone-mfa-code-input" />
      <OtherSessionsNote />
    </FormStep>
  );
};
