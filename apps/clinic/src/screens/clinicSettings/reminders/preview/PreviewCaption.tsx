import type { ReminderKind } from '@quorvelane/reminder-messages';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';
import { CaptionChoice } from './CaptionChoice';
import type { PreviewChannel } from './chatThemes';
import type { SampleGender } from './samples';

const CHANNELS: readonly { value: PreviewChannel; label: string }[] = [
  { value: 'whatsapp', label: 'واتساب' },
  { value: 'sms', label: 'SMS' },
];

const GENDERS: readonly { value: SampleGender; label: string }[] = [
  { value: 'f', label: 'مريضة' },
  { value: 'm', label: 'مريض' },
  { value: null, label: 'مريض لم يُسجّل جنسه' },
];

const PURPOSES: Record<ReminderKind, string> = {
  reminder: 'للتذكير بموعد لـ',
  change_notification: 'للإشعار بتغيير موعد لـ',
  cancellation: 'للإشعار بإلغاء موعد لـ',
};

type Props = {
  kind: ReminderKind;
  channel: PreviewChannel;
  onChannelChange: (channel: PreviewChannel) => void;
  gender: SampleGender;
  onGenderChange: (gender: SampleGender) => void;
};

/** A sentence that says which message is shown, and in which the channel and the patient's gender can be changed. */
export const PreviewCaption = ({ kind, channel, onChannelChange, gender, onGenderChange }: Props) => (
  // On touch screens the choices are taller; without gaps between the lines, each keeps its full touch target.
  <View
    className={mergeClasses('flex-row flex-wrap items-center gap-x-1.5 gap-y-1', useIsTouch() && '-my-2.5 gap-y-0')}
  >
    <Text className="text-sm text-typography-500">رسالة عبر</Text>
    <CaptionChoice
      label="قناة الرسالة"
      value={channel}
      options={CHANNELS}
      onChange={onChannelChange}
      testIDPrefix="message-preview-channel"
    />
    <Text className="text-sm text-typography-500">{PURPOSES[kind]}</Text>
    <CaptionChoice
      label="المريض في المثال"
      value={gender}
      options={GENDERS}
      onChange={onGenderChange}
      testIDPrefix="message-preview-gender"
    />
  </View>
);
