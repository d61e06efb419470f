/*
 * Lays out the reminder settings: notices on why something is unavailable, the card for switching
 * reminders on and choosing their time, the clinic's phone number, a preview and the history. Two
 * independent conditions are worked out at the top and passed down: whether this person may edit,
 * and whether messages can reach patients at all. Changes are saved at once, one field at a time,
 * and the card shows the stored preferences again.
 */
import Lock from 'lucide-react-native/icons/lock';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { NoticeBox } from '#/components/NoticeBox';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { Switch } from '#/components/Switch';
import { Text } from '#/components/Text';
import { tellFailure } from '#/components/tellFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import {
  type RemindersChange,
  useRemindersPreferences,
  useUpdateRemindersPreferences,
} from '#/records/patients/useRemindersPreferences';
import { AgreedPatients } from './AgreedPatients';
import { ReminderPhoneCard } from './phone/ReminderPhoneCard';
import { usePreferredReminderPhone } from './phone/usePreferredReminderPhone';
import { MessagePreviewCard } from './preview/MessagePreviewCard';
import { SimulatedOrganizationNotice } from './SimulatedOrganizationNotice';
import { SendHistoryCard } from './sends/SendHistoryCard';
import { useReachesPatients } from './sends/useReminderSends';

/**
 * Hours before the appointment. The toggle works with strings, so these are converted on the way
 * in and back on the way out.
 */
export const REMINDER_LEAD_HOUR_OPTIONS = [24, 48] as const;

export function RemindersSettingsContent() {
  // Lacking the right to edit disables both controls of the sending card, while the reasons become
  // the text of the notice.
  const { ok: canEdit, reasons } = useCan({ on: 'organization_settings', action: 'edit' });
  const refusal = useRefusalText(
    reasons,
    'هذه الخيارات مشتركة بين جميع أعضاء العيادة، وليس لديك صلاحية تعديل إعداداتها.',
  );
  // The preview names this number only if it is verified, as real messages do.
  const { phone } = usePreferredReminderPhone();
  // Where this is false, the switch is off and disabled but the time can still be chosen. The
  // notice for it is independent of the one for missing rights, so both can appear together.
  const reachesPatients = useReachesPatients();
  return (
    <>
      <SimulatedOrganizationNotice />
      {!reachesPatients && (
        <NoticeBox isOutlined tone="warning" icon={TriangleAlert} testID="reminders-unavailable">
          إرسال الرسائل إلى المرضى غير متاح حاليًا. لتفعيله يُرجى التواصل مع من يدير الخادم.
        </NoticeBox>
      )}
      {!canEdit && (
        <NoticeBox tone="info" icon={Lock} testID="reminders-refusal">
          {refusal}
        </NoticeBox>
      )}
      <SendingCard isDisabled={!canEdit} reachesPatients={reachesPatients} />
      <ReminderPhoneCard />
      <MessagePreviewCard clinicPhoneE164={phone?.isVerified ? phone.value : undefined} />
      <SendHistoryCard />
    </>
  );
}

/**
 * Serves as the visible heading and as the switch's label, so that the two can't drift apart.
 */
const SENDING = 'إرسال التذكيرات إلى المرضى';

/**
 * Whether reminders are sent, and when. The time can be chosen before they are switched on, since patients who are due
 * then get their message at once.
 */
function SendingCard({ isDisabled, reachesPatients }: { isDisabled: boolean; reachesPatients: boolean }) {
  const { enabled, leadHours } = useRemindersPreferences();
  // What the switch shows is not simply the stored value: with `enabled` true and no way to reach
  // patients it is off, and the description says that no reminders arrive. The stored choice is
  // left alone and shows again once messages can be sent.
  const isSending = enabled && reachesPatients;
  const { mutateAsync } = useUpdateRemindersPreferences();
  const { numberFormatter } = useLocale();
  // Takes just the changed field, such as `{ leadHours: 48 }`, so that setting the time doesn't
  // also switch reminders on or off. Nobody waits for the result, hence `void`; a failure is told
  // to the person by `tellFailure`.
  const save = (change: RemindersChange) =>
    void tellFailure('RemindersSettings', mutateAsync(change), 'تعذّر حفظ إعدادات التذكيرات');
  return (
    <SettingsCard>
      <View className="flex-row items-center justify-between gap-3">
        <View className="min-w-0 flex-1 gap-0.5">
          <PreferenceHeading
            title={SENDING}
            description={isSending ? undefined : 'لا يصل المرضى الآن تذكير بموعد، ولا خبر بتغييره أو إلغائه.'}
          />
          <AgreedPatients />
        </View>
        <Switch
          label={SENDING}
          isOn={isSending}
          isDisabled={isDisabled || !reachesPatients}
          onChange={(isOn) => save({ enabled: isOn })}
          testID="reminders-enabled"
        />
      </View>
      <View className="gap-2 md:flex-row md:items-center md:justify-between">
        <Text className="text-sm">موعد الإرسال</Text>
        <QuickActionPillSegmentedToggle
          accessibilityLabel="موعد الإرسال"
          size="sm"
          options={REMINDER_LEAD_HOUR_OPTIONS.map((hours) => ({
            value: String(hours),
            label: `قبل ${numberFormatter.format(hours)} ساعة`,
          }))}
          value={String(leadHours)}
          onChange={(hours) => save({ leadHours: Number(hours) })}
          isDisabled={isDisabled}
          testID="reminders-lead"
        />
      </View>
    </SettingsCard>
  );
}
