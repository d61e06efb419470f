import { type PlainDate, Temporal } from '#/utils/plainDates';
import { endOf, type PeriodLimits, type PeriodType, startOf } from './periodRanges';

type PeriodOption = { type: PeriodType; label: string; count: number };

const optionsOf = (type: PeriodType, name: string, ...counts: number[]): PeriodOption[] =>
  counts.map((count) => ({ type, count, label: count === 1 ? name : `${count} ${name}` }));

/** The periods of the picker, in its order. */
export const PERIOD_OPTIONS: readonly PeriodOption[] = [
  ...optionsOf('day', 'يوم', 1),
  ...optionsOf('week', 'أسبوع', 1, 2),
  ...optionsOf('month', 'شهر', 1, 3, 6),
  ...optionsOf('year', 'سنة', 1, 2),
  ...optionsOf('all', 'الكل', 1),
];

export type LimitsByType = { readonly [Type in Exclude<PeriodType, 'all'>]: PeriodLimits };

/** Periods end at the latest with the current day, week, month or year, and begin with the clinic's first data. */
export const periodLimitsOf = (today: PlainDate, earliest: PlainDate | null): LimitsByType => {
  const first = earliest && Temporal.PlainDate.compare(earliest, today) > 0 ? today : earliest;
  const limitsOf = (type: keyof LimitsByType): PeriodLimits => ({
    minStart: first ? startOf(type, first) : undefined,
    maxEnd: endOf(type, today),
  });
  return { day: limitsOf('day'), week: limitsOf('week'), month: limitsOf('month'), year: limitsOf('year') };
};

/** The fewest days that one period of each type has. */
const LEAST_DAYS: Readonly<Record<PeriodType, number>> = { day: 1, week: 7, month: 28, year: 365, all: 0 };

/** Whether the clinic's data can fill a period. */
export const isPeriodAvailable = (type: PeriodType, count: number, { minStart, maxEnd }: PeriodLimits = {}) =>
  type === 'all' || !minStart || !maxEnd || minStart.until(maxEnd).days >= count * LEAST_DAYS[type] - 1;

type ButtonState = { kind: 'enabled' | 'data_disabled' };

export const periodButtonState = ({
  type,
  count,
  periodLimits,
}: {
  type: PeriodType;
  count: number;
  periodLimits: PeriodLimits | undefined;
}): ButtonState => ({ kind: isPeriodAvailable(type, count, periodLimits) ? 'enabled' : 'data_disabled' });
