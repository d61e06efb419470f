import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { OutlineBadge } from '#/components/OutlineBadge';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { serverNow } from '#/library/api/serverClock';
import { minute$ } from '#/library/locale/deviceLocale';
import { formatHumanTime } from '#/library/locale/formatHumanTime';
import { useLocale } from '#/library/locale/LocaleProvider';
import { keepHourWhole } from '#/utils/keepHourWhole';
import { CHANNEL_LABELS, lookOfSend, REMINDER_KIND_LABELS } from './sendLabels';
import type { ReminderSend } from './useReminderSends';

type Props = { send: ReminderSend; variant?: 'odd' | 'even' };

/** One message to a patient: its time, kind, channel and delivery status. */
export function ReminderSendItem({ send, variant }: Props) {
  const { hourMinuteFormatter, locale } = useLocale();
  // Renders again every minute: the time is written relative to now.
  useValue(minute$);
  const { kind, channel, createdAt, patientName } = send;
  const { label, colorClassName, icon } = lookOfSend(send);
  return (
    <ListDetailItem
      testID={`reminder-send-${send.id}`}
      variant={variant}
      media={
        <>
          <Text className={`sr-only ${colorClassName}`}>{label}</Text>
          <Icon as={icon} className={`size-5 ${colorClassName}`} />
        </>
      }
      wrapMainWithText={false}
      main={
        <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
          <Text className="text-sm">
            {keepHourWhole(formatHumanTime(createdAt, new Date(serverNow()), hourMinuteFormatter, locale))}
          </Text>
          <OutlineBadge>{REMINDER_KIND_LABELS[kind] ?? kind}</OutlineBadge>
          {channel ? (
            <OutlineBadge className="border-outline-200">{CHANNEL_LABELS[channel] ?? channel}</OutlineBadge>
          ) : null}
        </View>
      }
      sub={
        <View className="flex-row">
          {patientName !== null && (
            <>
              <SensitiveText numberOfLines={1} className="shrink text-typography-500 text-xs">
                {patientName}
              </SensitiveText>
              {/* A text of its own: within that of a Latin name, the dash would be on the wrong side of it. */}
              <Text className="text-typography-500 text-xs">{' — '}</Text>
            </>
          )}
          {/* Where space is short, the name is truncated, never the status. */}
          <Text className="shrink-0 text-typography-500 text-xs">{label}</Text>
        </View>
      }
    />
  );
}
