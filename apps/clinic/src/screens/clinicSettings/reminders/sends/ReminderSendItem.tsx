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

/** One message to a patient: when, what about, and what became of it. */
export function ReminderSendItem({ send, variant }: Props) {
  const { hourMinuteFormatter, locale } = useLocale();
  // Drawn again every minute.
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
              {/* On its own: together with Latin words it would stand behind them. */}
              <Text className="text-typography-500 text-xs">{' — '}</Text>
            </>
          )}
          {/* A name may be cut, but never what became of the message. */}
          <Text className="shrink-0 text-typography-500 text-xs">{label}</Text>
        </View>
      }
    />
  );
}
