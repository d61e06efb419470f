/*
 * Shows a layer with a new password and its repetition, both empty at first. After the schema
 * accepts them, save is given the mutation as a callback, along with the texts for confirming the
 * operator's identity. An error is shown in the footer, and the present password is neither asked
 * for nor shown.
 */
import { setPasswordFormSchema } from '@quorvelane/superadmin-db/accountForms';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useSetUserPassword } from '../userData';
import type { UserLayerProps } from './UserLayerProps';
import { useSaveAccount } from './useSaveAccount';

/**
 * One object for both useSaveAccount and the footer, so that the permission can't differ between
 * them.
 */
const permission = { on: 'passwords', action: 'reset' } as const;

/** Sets another user's password. */
export function SetPasswordFormLayer({ userId, userLabel, isOpen, onClose }: UserLayerProps) {
  const { mutateAsync } = useSetUserPassword();
  // The refusal text promises that the password wasn't changed, so it fits only a stop before the
  // mutation has run.
  const { error, save } = useSaveAccount({
    permission,
    stepUp: { reason: 'لتعيين كلمة مرور لمستخدم آخر', refusal: 'لم يكتمل تأكيد الهوية، ولم تُغيَّر كلمة المرور.' },
    failure: 'تعذّر تعيين كلمة المرور.',
    logLine: 'Failed to set password',
    onClose,
  });
  // Both fields need a starting string because they are controlled by the form.
  const form = useAppForm({
    defaultValues: { password: '', passwordConfirmation: '' },
    validators: { onSubmit: setPasswordFormSchema },
    // What is sent is the schema's output, as the form passes on the raw input.
    onSubmit: ({ value }) => save(() => mutateAsync({ userId, ...setPasswordFormSchema.parse(value) })),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title="تعيين كلمة مرور"
      about={userLabel}
      testID="set-password"
      footer={<FormFooter error={error} stepUp={permission} />}
    >
      <View className="gap-1">
        <form.AppField name="password">
          {(field) => (
            <field.PasswordField
              label="كلمة المرور الجديدة"
              helperText="أوصِ المستخدم بتغييرها بعد أول دخول."
              autoComplete="new-password"
              autoFocus
              testID="password-input"
            />
          )}
        </form.AppField>
        <form.AppField name="passwordConfirmation">
          {(field) => (
            <field.PasswordField
              label="تأكيد كلمة المرور"
              autoComplete="new-password"
              testID="password-confirmation-input"
            />
          )}
        </form.AppField>
      </View>
    </TanStackFormLayer>
  );
}
