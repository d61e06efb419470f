/*
 * Shows a layer with the user's present number and a box that marks the new one as confirmed. A
 * submit passes the schema and then save, which is given the mutation as a callback and the texts
 * for confirming the operator's identity. If the caller passes the endings of numbers that receive
 * two-step codes, a notice says that these stay as they are.
 */
import { setPhoneFormSchema } from '@quorvelane/superadmin-db/accountForms';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { Text } from '#/components/Text';
import { usePhoneEnding } from '#/library/session/usePhoneEnding';
import { useSetUserPhone } from '../userData';
import type { UserLayerProps } from './UserLayerProps';
import { useSaveAccount } from './useSaveAccount';

/**
 * The same permission as for a change of e-mail address; the footer and useSaveAccount both
 * receive this object.
 */
const permission = { on: 'identifiers', action: 'update' } as const;

/** Changes the phone number with which a user signs in. */
export function SetPhoneFormLayer({
  userId,
  userLabel,
  isOpen,
  onClose,
  initialPhone,
  codePhoneEndings = [],
}: UserLayerProps & { initialPhone: string; codePhoneEndings?: readonly string[] }) {
  const { mutateAsync } = useSetUserPhone();
  // Turns each ending into the text shown in the notice. Two endings are joined with the Arabic
  // for "and to"; with none, which is the default, the notice is left out.
  const nameEnding = usePhoneEnding();
  const { error, save } = useSaveAccount({
    permission,
    stepUp: {
      reason: 'لتعيين رقم هاتف لمستخدم آخر',
      refusal: 'لم يكتمل تأكيد الهوية، ولم يُغيَّر رقم الهاتف.',
    },
    failure: 'تعذّر تعيين رقم الهاتف.',
    logLine: 'Failed to set phone',
    onClose,
  });
  // Confirmation is ticked from the start, so the operator must untick it to submit the number as
  // unconfirmed.
  const form = useAppForm({
    defaultValues: { phone: initialPhone, autoConfirm: true },
    validators: { onSubmit: setPhoneFormSchema },
    // The mutation gets the parsed number, not the text as typed, because validation leaves the
    // form's own value as it is.
    onSubmit: ({ value }) => save(() => mutateAsync({ userId, ...setPhoneFormSchema.parse(value) })),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title="تعيين رقم الهاتف"
      about={userLabel}
      testID="set-phone"
      footer={<FormFooter error={error} stepUp={permission} />}
    >
      <View className="gap-1">
        <form.AppField name="phone">
          {(field) => (
            <field.PhoneField
              label="رقم الهاتف"
              helperText="يصل رمز التحقّق إلى هذا الرقم عبر واتساب."
              autoFocus
              testID="phone-input"
            />
          )}
        </form.AppField>
        <form.AppField name="autoConfirm">
          {(field) => <field.CheckboxField label="اعتبار رقم الهاتف مؤكَّدًا" testID="auto-confirm-phone" />}
        </form.AppField>
        {codePhoneEndings.length > 0 && (
          <Text className="text-sm text-typography-600" testID="codes-stay">
            {`لا تتغيّر بذلك وجهة رموز التحقق بخطوتين: تبقى تُرسل إلى ${codePhoneEndings.map(nameEnding).join('، وإلى ')}. يغيّرها المستخدم بنفسه من «الأمان» في إعداداته.`}
          </Text>
        )}
      </View>
    </TanStackFormLayer>
  );
}
