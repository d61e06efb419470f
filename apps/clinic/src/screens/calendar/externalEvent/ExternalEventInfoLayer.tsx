/*
 * Renders the event held in externalEventInfo$ as a read-only layer with its title, time and
 * source. Opening and closing go through that shared state, not through props. An event comes from
 * the device, from Google or from both; a hybrid one carries both versions, and the helpers below
 * pick which of them to show.
 */
import { useValue } from '@legendapp/state/react';
import { addHours, isValid } from 'date-fns';
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { formatRangeSafe } from '#/library/locale/formatRangeSafe';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ExternalEventItemMeta } from '#/records/appointments/block/calendarItem';
import { closeExternalEventInfo, type ExternalEventInfo, externalEventInfo$ } from '../state/calendarForms';

/**
 * Typed by the union of event types, so a new type without a text here fails to compile.
 */
const sources: Record<ExternalEventItemMeta['type'], string> = {
  'calendar-event-local': 'حدث من تقويم الجهاز',
  'calendar-event-remote': 'حدث من Google Calendar',
  'calendar-event-hybrid': 'حدث من تقويم الجهاز وGoogle Calendar',
};

/**
 * For a hybrid event Google's title wins, then the device's. Using || and not ?? makes an empty
 * title fall through like null, down to the text for a nameless event.
 */
const titleOf = (meta: ExternalEventItemMeta) =>
  (meta.type === 'calendar-event-hybrid' ? meta.remote.title || meta.local.title : meta.title) || 'بدون عنوان';

/**
 * A hybrid event follows Google's version, even where the device's version differs.
 */
const isAllDay = (meta: ExternalEventItemMeta) =>
  meta.type === 'calendar-event-hybrid' ? meta.remote.is_all_day : meta.is_all_day;

/**
 * Without a valid start there is nothing to show, so the line is left out. An unreadable end
 * becomes one hour after the start: 10:00 with an empty end shows 10:00 to 11:00. For an all-day
 * event from the 22nd at 0:00 to the 23rd at 0:00, one millisecond less ends it on the 22nd.
 * Math.max keeps the end from falling before the start when both are equal.
 */
const EventTime = ({ meta, startsAt, endsAt }: ExternalEventInfo) => {
  const { eventDateFormatter, fullDateFormatter } = useLocale();
  const start = new Date(startsAt);
  if (!isValid(start)) return null;
  const storedEnd = new Date(endsAt);
  const end = isValid(storedEnd) ? storedEnd : addHours(start, 1);
  return (
    <Text className="text-sm" testID="external-event-time">
      {isAllDay(meta)
        ? // It ends with its last day, not at the midnight after it.
          formatRangeSafe(fullDateFormatter, start, new Date(Math.max(start.getTime(), end.getTime() - 1)))
        : formatRangeSafe(eventDateFormatter, start, end)}
    </Text>
  );
};

/**
 * Each icon is hidden for the one type that lacks its source, so a hybrid event shows both.
 */
const EventSource = ({ type }: Pick<ExternalEventItemMeta, 'type'>) => (
  <View className="flex-row items-center gap-1.5">
    {type !== 'calendar-event-remote' && <Icon as={CalendarDays} className="size-4 text-typography-500" />}
    {type !== 'calendar-event-local' && <GoogleCalendarLogo width={16} height={16} />}
    <Text className="shrink text-typography-500 text-xs">{sources[type]}</Text>
  </View>
);

/** Shows an event of an external calendar, and explains why it can't be changed here. */
export function ExternalEventInfoLayer() {
  // Without an event the layer stays closed and empty. The content depends on info itself and not
  // on isOpen, so it remains in place as long as the event is held, even when the layer is closed.
  const info = useValue(externalEventInfo$);
  return (
    <ResponsiveLayer
      title="حدث خارجي"
      testID="external-event"
      isOpen={info?.isOpen ?? false}
      onClose={closeExternalEventInfo}
      footer={
        <Button className="min-w-28 flex-1" onPress={closeExternalEventInfo} testID="external-event-close">
          <ButtonText>حسنًا</ButtonText>
        </Button>
      }
    >
      {info && (
        <View className="gap-3">
          <View className="flex-row items-center gap-2">
            <Icon as={CalendarClock} className="size-5 text-typography-600" />
            <Text role="heading" aria-level={3} className="shrink font-medium text-base">
              {titleOf(info.meta)}
            </Text>
          </View>
          <EventTime {...info} />
          <EventSource type={info.meta.type} />
          <Text className="text-typography-500 text-sm">
            هذا الحدث غير قابل للتعديل أو الحذف من هنا. نعرضه لك فقط لمساعدتك على تجنّب التعارضات مع مواعيدك الشخصية.
            لتعديله، استخدم التطبيق المصدر (Google Calendar أو تقويم الجهاز).
          </Text>
        </View>
      )}
    </ResponsiveLayer>
  );
}
