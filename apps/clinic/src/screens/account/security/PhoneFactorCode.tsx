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
  /** Absent for a factor that was added earlier, of whose number the server tells only the last digits. */
  phone?: string;
};

type Props = DialogProps & {
  sent: SentCode;
  /** What remains to be done before the dialog closes. */
  onVerified?: () => Promise<void>;
};

/** Asks for the first code that was sent to the phone of a new second factor, which activates it. */
export const PhoneFactorCode = ({ sent, onVerified, onClose, onSuccess }: Props) => {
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
        await onVerified?.();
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
