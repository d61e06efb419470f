/*
 * Shows the consent to reminders as a checkbox, though the form stores it as a time or null.
 * Whether the box is checked is worked out from all the patient's values, since a later opt-out
 * can cancel a consent. A line below explains an opt-out or, failing that, that none of the
 * numbers can receive messages.
 */
import { hasEffectiveReminderConsent, isReminderOptOutActive } from '@quorvelane/domain/reminderConsent';
import { phoneSupportsReminders, readPhoneNumbers } from '@quorvelane/phone/phoneNumbers';
import { useFormState } from 'react-final-form';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { FieldMessage } from '#/components/Field';
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import { Text } from '#/components/Text';
import { serverNow } from '#/library/api/serverClock';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { useOrgRemindersEnabled } from '../useRemindersPreferences';
import type { PatientFormValues } from './patientRecord';

const CAPTION = 'وافق المريض على تلقّي رسائل متعلّقة بالمواعيد (تذكير، إلغاء، تغيير الأوقات)';

/**
 * Whether the patient agreed to messages. It is shown even while the clinic sends none, so that patients have agreed by
 * the time it does.
 */
export function ReminderConsentSection({ isEditable }: { isEditable: boolean }) {
  const { enabled } = useOrgRemindersEnabled();
  // Submitting is watched too, to lock the checkbox while the form is being saved.
  const { values, initialValues, submitting } = useFormState({
    subscription: { values: true, initialValues: true, submitting: true },
  });
  // Only `onChange` of this field is used: its bare value can't tell whether the consent still
  // holds.
  const { input } = useKeptField<PatientFormValues, string | null>('agreed_to_reminders_at', { allowNull: true });
  const country = useOrganizationCountry();
  const patient = values as PatientFormValues;
  const opened = initialValues as PatientFormValues;

  // Each field may hold several numbers, so they are flattened into one list.
  const phones = (patient.phone_numbers ?? []).flatMap((phone) => readPhoneNumbers(phone ?? '', country));
  const isAgreed = hasEffectiveReminderConsent(patient);
  // A patient who agreed but has no number counts as unreachable, one with neither consent nor
  // number doesn't. A single number that supports reminders is enough, whatever the others are.
  const isUnreachable = enabled && (isAgreed || phones.length > 0) && !phones.some(phoneSupportsReminders);
  return (
    <View className="mb-3">
      <Checkbox
        label={CAPTION}
        isChecked={isAgreed}
        isDisabled={!isEditable || submitting}
        testID="reminder-consent"
        onChange={(agrees) => {
          // A new consent must be later than an earlier opt-out, of which the server tells the time. One that is
          // unchecked and checked again keeps its time.
          const agreedAt = hasEffectiveReminderConsent(opened)
            ? opened.agreed_to_reminders_at
            : new Date(serverNow()).toISOString();
          // With a device clock ten minutes slow, a consent given five minutes after an opt-out
          // would seem to precede it and have no effect.
          input.onChange(agrees ? agreedAt : null);
        }}
      >
        <Text numberOfLines={2} className="shrink text-sm">
          {CAPTION}
        </Text>
      </Checkbox>
      <FieldMessage
        isValidatable={false}
        className="mb-0"
        helper={
          isReminderOptOutActive(patient)
            ? 'أوقف المريض هذه الرسائل. توضع العلامة إن وافق عليها من جديد.'
            : isUnreachable
              ? 'لا تصل الرسائل إلّا إلى رقم جوّال.'
              : undefined
        }
      />
    </View>
  );
}
