import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { Enum } from '@quorvelane/domain/enums';

/** Damascus keeps one time all year. */
const inDamascus = () => 3 * HOUR_MS;

const writtenDate = new Intl.DateTimeFormat('ar-SY', { timeZone: 'UTC' });

const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;

/** Days between payments that are made month by month. */
export const MONTH = 30;

/** How far the clinic plans ahead. */
export const LAST_DAY = 42;

/** How far the clocks of a time zone are ahead of UTC on a date such as 2026-12-28, from the morning on. */
export const offsetsIn = (timeZone: string): ((date: string) => number) => {
  const format = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
  const known = new Map<string, number>();
  const read = (date: string) => {
    const name = format.formatToParts(new Date(`${date}T09:00:00Z`)).find(({ type }) => type === 'timeZoneName')?.value;
    return Date.parse(`${date}T00:00:00Z`) - Date.parse(`${date}T00:00:00${name?.slice(3) || 'Z'}`);
  };
  return (date) => {
    const offset = known.get(date) ?? read(date);
    known.set(date, offset);
    return offset;
  };
};

/** The clinic's days, counted from today: yesterday is -1. Times are minutes from midnight there. */
export const makeCalendar = (today: Date, offsetOn: (date: string) => number = inDamascus) => {
  const now = today.toISOString();
  /** Nobody writes anything down in the future. */
  const notLater = (instant: string) => (instant < now ? instant : now);
  const localTime = today.getTime() + offsetOn(now.slice(0, 10));
  const dateOf = (day: number) => new Date(localTime + day * DAY_MS).toISOString().slice(0, 10);
  const at = (day: number, minutes: number) => {
    const date = dateOf(day);
    return new Date(Date.parse(date) - offsetOn(date) + minutes * MINUTE_MS).toISOString();
  };
  return {
    now,
    dateOf,
    at,
    /** The same, but never later than now. */
    past: (day: number, minutes: number) => notLater(at(day, minutes)),
    /** So many minutes after an instant, but never later than now. */
    after: (instant: string, minutes: number) =>
      notLater(new Date(Date.parse(instant) + minutes * MINUTE_MS).toISOString()),
    /** The last instant of the day. */
    endOf: (day: number) => new Date(Date.parse(at(day + 1, 0)) - 1).toISOString(),
    weekday: (day: number): Enum<'day_of_week'> =>
      WEEKDAYS[new Date(`${dateOf(day)}T12:00:00Z`).getUTCDay()] as Enum<'day_of_week'>,
    /** Its date as the clinic writes it in names: "٣١/١٢/٢٠٢٦". */
    writtenDateOf: (day: number) => writtenDate.format(Date.parse(dateOf(day))),
    /** The day of a date, such as 2026-01-01. */
    dayOf: (date: string) => Math.round((Date.parse(date) - Date.parse(dateOf(0))) / DAY_MS),
  };
};

export type Calendar = ReturnType<typeof makeCalendar>;
