import { DAY_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { Temporal } from '#/utils/plainDates';
import type { Interval } from './interval';
import { toInterval } from './intervals';
import { dayBounds, localDateToInstantMs, localDayOf } from './openWindows';
import type { SchedulingBlockedTime } from './weeklyHours';

type StoredBlockedTime = Pick<
  StoredRow<'member_blocked_times'>,
  'id' | 'member_id' | 'starts_at' | 'ends_at' | 'start_date' | 'end_date' | 'reason'
>;

/** Whole days are stored as dates, up to the day after the last one: moments would be wrong when the clocks change. */
export const toSchedulingBlockedTime = (
  { id, member_id, starts_at, ends_at, start_date, end_date, reason }: StoredBlockedTime,
  timeZone: string,
): SchedulingBlockedTime => {
  const blocked = { id, memberId: member_id, reason };
  if (!start_date) {
    return { ...blocked, isAllDay: false, startsAt: Date.parse(starts_at ?? ''), endsAt: Date.parse(ends_at ?? '') };
  }
  const startsAt = dayBounds(start_date, timeZone).start;
  const { days } = Temporal.PlainDate.from(start_date).until(end_date ?? start_date);
  return { ...blocked, isAllDay: true, startsAt, endsAt: startsAt + days * DAY_MS };
};

/** In days: an end that is later than midnight by no more than this begins no further day. */
const TOLERANCE = 0.000001;

/** The time that a closure or an absence takes; one of whole days lasts from midnight to midnight. */
export const blockedTimeInterval = (blocked: SchedulingBlockedTime, timeZone: string): Interval => {
  if (!blocked.isAllDay) return toInterval(blocked);
  const days = Math.max(1, Math.ceil((blocked.endsAt - blocked.startsAt) / DAY_MS - TOLERANCE));
  const first = localDayOf(blocked.startsAt, timeZone);
  return { start: dayBounds(first, timeZone).start, end: localDateToInstantMs(first, days * 24 * 60, timeZone) };
};
