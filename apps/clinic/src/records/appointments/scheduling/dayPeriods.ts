/*
 * Turns one table of day periods into two lookups by key, labels and minute ranges, both built
 * once when the module loads.
 */
import type { DayPeriod } from './schedulingConfig';

/** Minutes after local midnight; `end` is exclusive. */
export type MinuteRange = { start: number; end: number };

/**
 * Each period starts at the hour at which the previous one ends, so 4 to 24 is covered without
 * gaps; the hours before 4 belong to no period.
 */
export const DAY_PERIODS = [
  { key: 'dawn', label: 'الفجر', startHour: 4, endHour: 6 },
  { key: 'morning', label: 'الصباح', startHour: 6, endHour: 12 },
  { key: 'noon', label: 'الظهر', startHour: 12, endHour: 14 },
  { key: 'afternoon', label: 'العصر', startHour: 14, endHour: 17 },
  { key: 'evening', label: 'المساء', startHour: 17, endHour: 20 },
  { key: 'night', label: 'الليل', startHour: 20, endHour: 24 },
] as const satisfies readonly { key: DayPeriod; label: string; startHour: number; endHour: number }[];

const ofEach = <Value>(read: (period: (typeof DAY_PERIODS)[number]) => Value) =>
  Object.fromEntries(DAY_PERIODS.map((period) => [period.key, read(period)])) as Record<DayPeriod, Value>;

export const DAY_PERIOD_LABEL = ofEach(({ label }): string => label);

/**
 * Noon, for instance, becomes 720 to 840.
 */
const MINUTES = ofEach(({ startHour, endHour }): MinuteRange => ({ start: startHour * 60, end: endHour * 60 }));

export const dayPeriodMinutes = (key: DayPeriod): MinuteRange => MINUTES[key];
