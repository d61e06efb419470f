import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { WeeklyHours } from './weeklyHours';

/** The names by the number of the weekday, as `Date.getDay()` gives it. */
export const WEEKDAY_NAMES = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
export type WeekdayName = (typeof WEEKDAY_NAMES)[number];

/** Working time within a day, in minutes of the clock after midnight; `end` is exclusive. */
export type WorkPeriod = { start: number; end: number };

/** "08:30:00" is 510; seconds don't count. */
const parseTimeToMinutes = (time: string): number => {
  const [hours = '', minutes = '0'] = time.split(':');
  return Number.parseInt(hours, 10) * 60 + Number.parseInt(minutes, 10);
};

/** 23:59. As the end of a stored period it stands for midnight, which can't be stored there. */
export const LAST_MINUTE = MINUTES_OF_DAY - 1;
/** The real end of a period that is stored with this one. */
export const readEnd = (minute: number) => (minute === LAST_MINUTE ? MINUTES_OF_DAY : minute);

/**
 * The stored periods with the number of their weekday, without incomplete ones and those that end before they begin.
 */
export const readWorkPeriods = (hours: readonly WeeklyHours[]): (WorkPeriod & { weekday: number })[] =>
  hours
    .map(({ dayOfWeek, startsAt, endsAt }) => ({
      weekday: WEEKDAY_NAMES.indexOf(dayOfWeek.toLowerCase() as WeekdayName),
      start: parseTimeToMinutes(startsAt),
      end: readEnd(parseTimeToMinutes(endsAt)),
    }))
    .filter(({ weekday, start, end }) => weekday >= 0 && end > start);
