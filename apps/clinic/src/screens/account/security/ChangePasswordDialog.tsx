/*
 * Sets a password through a single form, for accounts that have one already and for those that
 * don't. Length and repetition are checked on the device before anything is sent; the auth service
 * then decides on the rest. Success is tracked, reported to the parent and followed by closing,
 * while a refusal keeps the form open with its explanation.
 */
import { DEFAULT_PASSWORD_MIN_LENGTH } from '@quorvelane/domain/textLimits';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { PasswordField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { useLocale } from '#/library/locale/LocaleProvider';
import { supabase$ } from '#/library/session/supabase';
import { useTracking } from '#/library/tracking/useTracking';
import type { DialogProps } from './dialogParts';
import { explainRefusal } from './explainRefusal';

type Values = { currentPassword?: string; newPassword?: string; confirmPassword?: string };

/**
 * Collects messages by field name; an empty object lets the form be submitted. A blank new
 * password gets no length message, since the field's own required check covers it, and spreading
 * an empty string or false adds nothing. A password that is too short with a blank confirmation
 * gets both messages.
 */
const check = ({ newPassword = '', confirmPassword = '' }: Values, { format }: Intl.NumberFormat) => ({
  ...(newPassword &&
    newPassword.length < DEFAULT_PASSWORD_MIN_LENGTH && {
      newPassword: `يجب أن تكون كلمة المرور ${format(DEFAULT_PASSWORD_MIN_LENGTH)} أحرف على الأقل`,
    }),
  ...(newPassword !== confirmPassword && { confirmPassword: 'كلمات المرور غير متطابقة' }),
});

/**
 * Without a current password its field isn't rendered, so the value stays undefined and is left
 * out of the request altogether. The confirmation serves the local check only and is not sent.
 */
export function ChangePasswordDialog({
  hasCurrentPassword,
  onClose,
  onSuccess,
}: DialogProps & { hasCurrentPassword: boolean }) {
  const { trackEvent } = useTracking();
  const { numberFormatter } = useLocale();
  return (
    <FormStep
      submitLabel="تغيير كلمة المرور"
      submitTestID="change-password"
      back={null}
      validate={(values: Values) => check(values, numberFormatter)}
      onSubmit={async ({ currentPassword, newPassword }) => {
        const { error } = await supabase$.peek().auth.updateUser({
          password: newPassword,
          ...(currentPassword && { current_password: currentPassword }),
        });
        if (error) return explainRefusal(error, 'newPassword');
        trackEvent('security:password_changed');
        onSuccess();
        onClose();
        return undefined;
      }}
    >
      {hasCurrentPassword && (
        <PasswordField<Values>
          name="currentPassword"
          label="كلمة المرور الحالية"
          placeholder="أدخل كلمة المرور الحالية"
          autoComplete="current-password"
          validate={required}
          testID="current-password-input"
        />
      )}
      <PasswordField<Values>
        name="newPassword"
        label="كلمة المرور الجديدة"
        placeholder="أدخل كلمة المرور الجديدة"
        autoComplete="new-password"
        validate={required}
        testID="new-password-input"
      />
      <PasswordField<Values>
        name="confirmPassword"
        label="تأكيد كلمة المرور الجديدة"
        placeholder="أعد إدخال كلمة المرور الجديدة"
        autoComplete="new-password"
        validate={required}
        testID="confirm-password-input"
      />
    </FormStep>
  );
}
