import type { DayTimeSpan } from '#/components/calendar/dayTime';
import type { CalendarItemSpan, RemoteEventItemMeta } from '#/records/appointments/block/calendarItem';
import type { LocalEventSpan } from './deviceEventToSpan';

type RemoteSpan = DayTimeSpan<RemoteEventItemMeta> & { meta: RemoteEventItemMeta };

const isRemote = (span: CalendarItemSpan): span is RemoteSpan => span.meta?.type === 'calendar-event-remote';

/** Compares starts with a tolerance of a minute, since the server's copy may have lost the seconds. */
const isSameEvent = (remote: RemoteSpan, local: LocalEventSpan) =>
  remote.start.day === local.start.day &&
  remote.start.hours === local.start.hours &&
  Math.abs(remote.start.minutes - local.start.minutes) <= 1 &&
  remote.meta.title === local.meta.title;

const toHybrid = (remote: RemoteSpan, local: LocalEventSpan): CalendarItemSpan => ({
  ...remote,
  id: `hybrid-${local.id}-${remote.id}`,
  meta: {
    type: 'calendar-event-hybrid',
    color: remote.meta.color ?? local.meta.color,
    local: local.meta,
    remote: remote.meta,
  },
});

/** Merges the device's events into the calendar's items. An event that also comes from the server is shown once. */
export const mergeDeviceCalendarSpans = (
  spans: readonly CalendarItemSpan[],
  deviceSpans: readonly LocalEventSpan[],
): readonly CalendarItemSpan[] => {
  if (deviceSpans.length === 0) return spans;
  const remotes = new Set(spans.filter(isRemote));
  const merged = new Map<CalendarItemSpan, CalendarItemSpan>();
  const alone = deviceSpans.filter((local) => {
    const remote = [...remotes].find((candidate) => isSameEvent(candidate, local));
    if (!remote) return true;
    remotes.delete(remote);
    merged.set(remote, toHybrid(remote, local));
    return false;
  });
  return [...spans.map((span) => merged.get(span) ?? span), ...alone];
};
