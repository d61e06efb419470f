/*
 * Asks for a code from the authenticator application and verifies it against a factor that already
 * exists, so no new secret or QR code is involved.
 */
import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { useLocale } from '#/library/locale/LocaleProvider';
import { explainAuthError } from '#/library/session/explainAuthError';
import { verifyFactor } from '#/library/session/verifyFactor';
import { type DialogProps, OtherSessionsNote } from './dialogParts';

/** Activates an authenticator application that was added earlier, by its first code. */
export function ResumeFactorDialog({ factorId, onClose, onSuccess }: DialogProps & { factorId: string }) {
  const { numberFormatter } = useLocale();
  return (
    <FormStep
      intro={`أدخل الرمز المكون من ${numberFormatter.format(6)} أرقام من تطبيق المصادقة لإكمال التفعيل`}
      submitLabel="تفعيل"
      submitTestID="resume-totp"
      onSubmit={async ({ code }) => {
        // Only the factor's ID is passed, without a challenge ID as for a phone, because the
        // application makes its codes by itself and no message has to be sent first.
        const error = await verifyFactor({ factorId, code: readCode(code) });
        if (error) return { [FORM_ERROR]: explainAuthError(error) };
        // Reached only without an error; a failed code keeps the dialog open for another try.
        onSuccess();
        onClose();
        return undefined;
      }}
    >
      <CodeField<{ code?: string }> name="code" testID="resume-totp-code-input" />
      <OtherSessionsNote />
    </FormStep>
  );
}
