import { add, type Duration, differenceInCalendarDays, endOfWeek, startOfDay } from 'date-fns';
import type { Weekday } from '#/library/locale/getWeekStartsOn';

/** A choice of the day from which times are suggested. */
export type AnchorPreset = { key: string; duration?: Duration };

export const ANCHOR_PRESETS: readonly AnchorPreset[] = [
  { key: 'default' },
  { key: 'thisWeek' },
  { key: 'twoWeeks', duration: { weeks: 2 } },
  { key: 'month', duration: { months: 1 } },
];

/** The day from which times are suggested; for `thisWeek`, that is today. */
export const resolveAnchorPreset = (key: string, anchorDay: Date, now: Date): Date => {
  const { duration = {} } = ANCHOR_PRESETS.find((preset) => preset.key === key) ?? {};
  return startOfDay(key === 'default' ? anchorDay : add(now, duration));
};

const DAYS_AFTER = 7;

/** How many days after the preset's day are searched, too; for `thisWeek`, only the rest of the week. */
export const daysAfterAnchor = (key: string, now: Date, weekStartsOn: Weekday): number =>
  key === 'thisWeek' ? differenceInCalendarDays(endOfWeek(now, { weekStartsOn }), now) : DAYS_AFTER;
