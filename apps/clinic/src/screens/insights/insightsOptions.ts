import { linked, observable } from '@legendapp/state';
import { DEFAULT_ENABLED_CURRENCIES } from '@quorvelane/domain/enabledCurrencies';
import { timeZone$, today$ } from '#/library/locale/deviceLocale';
import { userSetting$ } from '#/library/storage/userSetting';
import { plainDateFromStored, Temporal } from '#/utils/plainDates';
import {
  createRangeForPeriod,
  type DateRange,
  detectPeriodFromRange,
  type PeriodRange,
  rangeToDateRange,
} from './period/periodRanges';

/** By what a panel divides its sum: categories or services. */
export type BreakdownMode = 'category' | 'treatment_type';
/** The measure that the doctors' ring shows, by its column. */
export type DoctorPerformanceMode = 'org_profit' | 'total_collected' | 'doctor_profit';

const named = (name: string) => `insights.options.${name}`;

/**
 * An option that the user's device remembers. Where it holds none of `choices`, as from a former version, it is the
 * first.
 */
const choice$ = <T extends string>(name: string, choices: readonly [T, ...T[]]) => {
  const stored$ = userSetting$<string>(named(name), choices[0]);
  return observable<T>(
    linked({
      get: () => choices.find((choice) => choice === stored$.get()) ?? choices[0],
      set: ({ value }) => stored$.set(value),
    }),
  );
};

type StoredDays = { start: string | null; end: string | null };

// Days, not instants: in another time zone, May would begin in April. Null until a period is chosen.
const days$ = userSetting$<StoredDays | null>(named('dateRange'), null);

/** Follows the calendar, on a computer that stays on into the next month. */
const thisMonth = () => createRangeForPeriod('month', 1, Temporal.PlainDate.from(today$.get()));

const readPeriod = (stored: Partial<StoredDays> | null): PeriodRange => {
  if (stored?.start === null && stored.end === null) return createRangeForPeriod('all', 1);
  const [start, end] = [plainDateFromStored(stored?.start), plainDateFromStored(stored?.end)];
  if (!start || !end || Temporal.PlainDate.compare(start, end) > 0) return thisMonth();
  return { ...detectPeriodFromRange(start, end), start, end };
};

const rangeValue$ = observable<PeriodRange>(
  linked({
    get: () => readPeriod(days$.get()),
    set: ({ value: { start, end } }) => days$.set({ start: start && String(start), end: end && String(end) }),
  }),
);

/**
 * What each user chose to see of the clinic's figures. `rangeValue` is the period. `dateRange`, its instants, is
 * derived from it, so that the heading always names the period of the sums.
 */
export const insightsOptions = {
  selectedCurrency: userSetting$<string>(named('selectedCurrency'), DEFAULT_ENABLED_CURRENCIES[0] ?? 'USD'),
  rangeValue: rangeValue$,
  dateRange: observable((): DateRange => {
    timeZone$.get();
    return rangeToDateRange(rangeValue$.get());
  }),
  doctorPerformanceMode: choice$<DoctorPerformanceMode>('doctorPerformanceMode', [
    'org_profit',
    'total_collected',
    'doctor_profit',
  ]),
  profitByCategoryMode: choice$<BreakdownMode>('profitByCategoryMode', ['category', 'treatment_type']),
  expenseBreakdownMode: choice$<BreakdownMode>('expenseBreakdownMode', ['category', 'treatment_type']),
};
