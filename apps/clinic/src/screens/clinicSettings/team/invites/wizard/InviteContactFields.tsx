/*
 * Draws the contact fields of an invitation, each behind a checkbox that enables it. The
 * checkboxes and the inputs are values of the caller's form, and the caller passes the checkbox
 * values back in as props to control the gating. Ticking or clearing a checkbox also revalidates
 * the contact fields, because whether their contents are acceptable can depend on it.
 */
import { View } from 'react-native';
import { GatedField } from '#/components/forms/appForm/GatedField';
import type { AnyAppForm } from '#/components/forms/appForm/useAppForm';
import { useReaderGender } from '#/library/user/useReaderGender';
import { inviteFieldValidators, revalidateContactFields } from '../inviteFormModel';

/** Reserves no space for error messages below a checkbox, which rarely has any. */
const UNDER_BOX = 'mb-1 min-h-0';
/**
 * Takes away the bottom margin and the minimum height of the message below an input.
 */
const UNDER_FIELD = 'mb-0 min-h-0';

type Props = {
  /** A form with the values `hasEmail`, `email`, `hasPhone` and `phone`. */
  form: AnyAppForm;
  /**
   * These must follow the form's values of the same names, as nothing here subscribes to them. A
   * stale value would leave an input disabled after its checkbox is ticked.
   */
  hasEmail: boolean;
  hasPhone: boolean;
  /**
   * Hides the checkbox together with its input, so neither is mounted. The form's values for them
   * are not changed by this.
   */
  hideEmail?: boolean;
  hidePhone?: boolean;
  /**
   * Comes before each test ID: the default gives `invite-has-email` and `invite-phone`. Another
   * prefix tells two uses of these fields apart.
   */
  testIDPrefix?: string;
};

/** The invited person's e-mail address and phone number, each with a checkbox that enables its field. */
export function InviteContactFields({
  form,
  hasEmail,
  hasPhone,
  hideEmail = false,
  hidePhone = false,
  testIDPrefix = 'invite',
}: Props) {
  // The same validator runs on blur and on submit, so a field that was never focused is still
  // checked. The reader's gender is needed for the wording of the messages.
  const { email, phone } = inviteFieldValidators(useReaderGender());
  const listeners = { onChange: () => revalidateContactFields(form) };
  return (
    <View>
      {!hideEmail && (
        <>
          <form.AppField name="hasEmail" listeners={listeners}>
            {(field) => (
              <field.CheckboxField
                label="بريد إلكتروني"
                messageClassName={UNDER_BOX}
                testID={`${testIDPrefix}-has-email`}
              />
            )}
          </form.AppField>
          <GatedField isDisabled={!hasEmail}>
            <form.AppField name="email" validators={{ onBlur: email, onSubmit: email }}>
              {(field) => (
                <field.TextField
                  label="البريد الإلكتروني"
                  isDisabled={!hasEmail}
                  messageClassName={UNDER_FIELD}
                  autoCapitalize="none"
                  autoCorrect={false}
                  inputMode="email"
                  testID={`${testIDPrefix}-email`}
                />
              )}
            </form.AppField>
          </GatedField>
        </>
      )}
      {!hidePhone && (
        <>
          <form.AppField name="hasPhone" listeners={listeners}>
            {(field) => (
              <field.CheckboxField label="رقم هاتف" messageClassName={UNDER_BOX} testID={`${testIDPrefix}-has-phone`} />
            )}
          </form.AppField>
          <GatedField isDisabled={!hasPhone}>
            <form.AppField name="phone" validators={{ onBlur: phone, onSubmit: phone }}>
              {(field) => (
                <field.PhoneField
                  label="رقم الهاتف"
                  isDisabled={!hasPhone}
                  messageClassName={UNDER_FIELD}
                  testID={`${testIDPrefix}-phone`}
                />
              )}
            </form.AppField>
          </GatedField>
        </>
      )}
    </View>
  );
}
