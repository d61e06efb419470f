import { formatRangeSafe } from './formatRangeSafe';

const HOUR_MINUTES = 60;
/** Minutes since midnight, as local clocks show them. */
export const minuteOfClock = (date: Date) => date.getHours() * HOUR_MINUTES + date.getMinutes();

/**
 * What the locale's `clockFormatter` writes as this time of day. Both are in UTC: by way of a local date, phones would
 * write another hour wherever the country has moved its clocks for good since then.
 */
export const clockMoment = (hour: number, minute: number) => Date.UTC(2026, 0, 1, hour, minute);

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

/*
 * Cached texts, for the many blocks of a calendar. These functions take a `clockFormatter`, and minutes since midnight.
 */

export const formatTimeOfDayCached = (formatter: Intl.DateTimeFormat, minute: number) =>
  times(formatter, minute, () => formatter.format(clockMoment(0, minute)));

/** Within one day. */
export const formatTimeOfDayRangeCached = (formatter: Intl.DateTimeFormat, start: number, end: number) =>
  ranges(formatter, `${start}-${end}`, () => formatRangeSafe(formatter, clockMoment(0, start), clockMoment(0, end)));

export const formatTimeOfDayPartsCached = (formatter: Intl.DateTimeFormat, minute: number) =>
  parts(formatter, minute, () => formatter.formatToParts(clockMoment(0, minute)));

/** "9:30" of "9:30 م": where the hours beside it say which half of the day it is, or there is no room. */
export const formatClockTimeCached = (formatter: Intl.DateTimeFormat, minute: number) =>
  formatTimeOfDayPartsCached(formatter, minute)
    .filter(({ type }) => type !== 'dayPeriod')
    .map(({ value }) => value)
    .join('')
    .trim();
