import { differenceInCalendarDays } from 'date-fns';
import { formatRangeSafe } from './formatRangeSafe';

const HOUR_MINUTES = 60;
/** Since midnight, as the clocks show it. */
export const minuteOfClock = (date: Date) => date.getHours() * HOUR_MINUTES + date.getMinutes();

/** Keeps the texts of a formatter as long as the formatter itself: `useLocale` makes new ones for a new time zone. */
const perFormatter = <Text>() => {
  const texts = new WeakMap<Intl.DateTimeFormat, Map<string, Text>>();
  return (formatter: Intl.DateTimeFormat, key: string | number, write: () => Text): Text => {
    const known = texts.get(formatter) ?? new Map<string, Text>();
    texts.set(formatter, known);
    const text = known.get(String(key)) ?? write();
    known.set(String(key), text);
    return text;
  };
};

const times = perFormatter<string>();
const ranges = perFormatter<string>();
const parts = perFormatter<Intl.DateTimeFormatPart[]>();

/** For the many blocks of a calendar, and only with formatters that write nothing but the time of day. */
export const formatTimeOfDayCached = (formatter: Intl.DateTimeFormat, date: Date) =>
  times(formatter, minuteOfClock(date), () => formatter.format(date));

export const formatTimeOfDayRangeCached = (formatter: Intl.DateTimeFormat, start: Date, end: Date) =>
  ranges(formatter, `${minuteOfClock(start)}-${minuteOfClock(end)}/${differenceInCalendarDays(end, start)}`, () =>
    formatRangeSafe(formatter, start, end),
  );

export const formatTimeOfDayPartsCached = (formatter: Intl.DateTimeFormat, minute: number) =>
  parts(formatter, minute, () =>
    formatter.formatToParts(new Date(2000, 0, 1, Math.floor(minute / HOUR_MINUTES), minute % HOUR_MINUTES)),
  );

/** "9:30" of "9:30 م": where the hours beside it say which half of the day it is, or there is no room. */
export const formatClockTimeCached = (formatter: Intl.DateTimeFormat, minute: number) =>
  formatTimeOfDayPartsCached(formatter, minute)
    .filter(({ type }) => type !== 'dayPeriod')
    .map(({ value }) => value)
    .join('')
    .trim();
