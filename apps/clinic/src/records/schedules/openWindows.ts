import { DAY_MS } from '@quorvelane/domain/durations';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { Temporal } from '#/utils/plainDates';
import type { Interval } from './interval';
import { mergeIntervals, overlaps } from './intervals';
import type { ExternalCommitment, MemberWeeklyHours, WeeklyHours } from './weeklyHours';
import { readWorkPeriods } from './workPeriods';

const MAX_KNOWN_INSTANTS = 2000;
const knownInstants = new Map<string, number>();

/**
 * When the clocks of the zone show that minute of the local day "YYYY-MM-DD"; minutes beyond midnight fall on the days
 * after it. A time that a clock change skips is moved forward by the change, one that comes twice is the first of the
 * two.
 */
export const localDateToInstantMs = (day: string, minuteOfDay: number, timeZone: string): number => {
  const key = `${day} ${minuteOfDay} ${timeZone}`;
  const known = knownInstants.get(key);
  if (known !== undefined) return known;
  const minute = minuteOfDay % MINUTES_OF_DAY;
  const instant = Temporal.PlainDate.from(day)
    .add({ days: Math.floor(minuteOfDay / MINUTES_OF_DAY) })
    .toPlainDateTime({ hour: Math.floor(minute / 60), minute: minute % 60 })
    .toZonedDateTime(timeZone).epochMilliseconds;
  if (knownInstants.size >= MAX_KNOWN_INSTANTS) knownInstants.clear();
  knownInstants.set(key, instant);
  return instant;
};

/** The whole local day, also when it has 23 or 25 hours, or begins at one o'clock. */
export const dayBounds = (day: string, timeZone: string): Interval => ({
  start: localDateToInstantMs(day, 0, timeZone),
  end: localDateToInstantMs(day, MINUTES_OF_DAY, timeZone),
});

// Caches the last day: times are tried one after the other, and nearly all fall on the same one.
let lastDay = { day: '', timeZone: '', start: 0, end: 0 };

/** The local day, "YYYY-MM-DD", on which a moment falls. */
export const localDayOf = (instant: number, timeZone: string): string => {
  const isOnLastDay = timeZone === lastDay.timeZone && instant >= lastDay.start && instant < lastDay.end;
  if (!isOnLastDay) {
    const day = Temporal.Instant.fromEpochMilliseconds(instant).toZonedDateTimeISO(timeZone).toPlainDate().toString();
    lastDay = { day, timeZone, ...dayBounds(day, timeZone) };
  }
  return lastDay.day;
};

/** The local day so many days after the one that begins at `start`; days before it are negative. */
export const dayAfter = (start: number, days: number, timeZone: string): Interval =>
  // To the middle of that day: clock changes make some days longer or shorter.
  dayBounds(localDayOf(start + (days + 0.5) * DAY_MS, timeZone), timeZone);

/** The local days that overlap the range, in order. */
export const localDaysOf = (range: Interval, timeZone: string): Interval[] => {
  const days: Interval[] = [];
  let at = range.start;
  while (at < range.end) {
    const day = dayBounds(localDayOf(at, timeZone), timeZone);
    days.push(day);
    at = day.end;
  }
  return days;
};

/** The periods of the weekly hours that overlap the range. They are returned whole, not cut to the range. */
export const openWindowsForRange = (
  hours: readonly WeeklyHours[],
  timeZone: string,
  rangeStart: number,
  rangeEnd: number,
): Interval[] => {
  if (hours.length === 0) return [];
  const range = { start: rangeStart, end: rangeEnd };
  const periods = readWorkPeriods(hours);
  const windows: Interval[] = [];
  const last = Temporal.PlainDate.from(localDayOf(rangeEnd, timeZone)).add({ days: 1 });
  let date = Temporal.PlainDate.from(localDayOf(rangeStart, timeZone)).subtract({ days: 1 });
  for (; Temporal.PlainDate.compare(date, last) <= 0; date = date.add({ days: 1 })) {
    const day = date.toString();
    for (const { weekday, start, end } of periods) {
      if (weekday !== date.dayOfWeek % 7) continue;
      const window = {
        start: localDateToInstantMs(day, start, timeZone),
        end: localDateToInstantMs(day, end, timeZone),
      };
      if (overlaps(window, range)) windows.push(window);
    }
  }
  return mergeIntervals(windows);
};

/** `openWindowsForRange` for the hours of one member; null for a member without hours of their own. */
export const memberOpenWindowsForRange = (
  rows: readonly MemberWeeklyHours[],
  memberId: string | null | undefined,
  timeZone: string,
  rangeStart: number,
  rangeEnd: number,
): Interval[] | null => {
  const own = memberId ? rows.filter((row) => row.memberId === memberId) : [];
  return own.length > 0 ? openWindowsForRange(own, timeZone, rangeStart, rangeEnd) : null;
};

/** When somebody is busy outside this clinic. */
export const externalCommitmentIntervalsForRange = (
  rows: readonly ExternalCommitment[],
  userId: string | null | undefined,
  timeZone: string,
  rangeStart: number,
  rangeEnd: number,
): Interval[] => {
  const own = userId ? rows.filter((row) => row.userId === userId) : [];
  return openWindowsForRange(own, timeZone, rangeStart, rangeEnd);
};
