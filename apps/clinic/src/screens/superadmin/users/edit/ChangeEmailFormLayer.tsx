/*
 * Shows a layer with the user's present address and a box that marks the new one as confirmed. A
 * submit passes the schema, then save, which is given the mutation as a callback together with the
 * texts for confirming the operator's identity. The error that comes back is shown in the footer.
 */
import { changeEmailFormSchema } from '@quorvelane/superadmin-db/accountForms';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useChangeUserEmail } from '../userData';
import type { UserLayerProps } from './UserLayerProps';
import { useSaveAccount } from './useSaveAccount';

/**
 * Shared by useSaveAccount and the footer's stepUp, so that both refer to the same permission. The
 * const assertion keeps the literal types, which plain strings would lose.
 */
const permission = { on: 'identifiers', action: 'update' } as const;

/** Changes the e-mail address with which a user signs in. */
export function ChangeEmailFormLayer({
  userId,
  userLabel,
  isOpen,
  onClose,
  initialEmail,
}: UserLayerProps & { initialEmail: string }) {
  const { mutateAsync } = useChangeUserEmail();
  // The two texts differ in use: refusal says that the identity check wasn't completed and nothing
  // was changed, failure that the change itself didn't succeed.
  const { error, save } = useSaveAccount({
    permission,
    stepUp: {
      reason: 'لتغيير البريد الإلكتروني لمستخدم آخر',
      refusal: 'لم يكتمل تأكيد الهوية، ولم يُغيَّر البريد الإلكتروني.',
    },
    failure: 'تعذّر تغيير البريد الإلكتروني.',
    logLine: 'Failed to change email',
    onClose,
  });
  // The box starts ticked, so the new address is submitted as confirmed unless the operator
  // unticks it.
  const form = useAppForm({
    defaultValues: { email: initialEmail, autoConfirm: true },
    validators: { onSubmit: changeEmailFormSchema },
    // Parsed again because the form passes on the raw input, not what the schema makes of it.
    onSubmit: ({ value }) => save(() => mutateAsync({ userId, ...changeEmailFormSchema.parse(value) })),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title="تغيير البريد الإلكتروني"
      about={userLabel}
      testID="change-email"
      footer={<FormFooter error={error} stepUp={permission} />}
    >
      <View className="gap-1">
        <form.AppField name="email">
          {(field) => (
            <field.TextField
              label="البريد الإلكتروني الجديد"
              keyboardType="email-address"
              autoCapitalize="none"
              autoCorrect={false}
              autoFocus
              testID="email-input"
            />
          )}
        </form.AppField>
        <form.AppField name="autoConfirm">
          {(field) => (
            <field.CheckboxField
              label="اعتبار البريد الإلكتروني مؤكَّدًا"
              helperText="لا تُرسَل رسالة تأكيد، ويمكن استخدام البريد للدخول فورًا."
              testID="auto-confirm-email"
            />
          )}
        </form.AppField>
      </View>
    </TanStackFormLayer>
  );
}
