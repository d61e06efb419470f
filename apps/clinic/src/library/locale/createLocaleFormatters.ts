/*
 * Builds the record of formatters that useLocale hands out, for one set of settings. A time zone
 * unknown to Intl is dropped first; then makeBase supplies plain values and functions that take
 * arguments, and makeLazy supplies single formatters that are made when first read. Both close
 * over the same settings, so locale, zone and hour cycle agree throughout the record. Formatters
 * of Intl are costly to construct, which is why those with arguments are memoized by them.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { COMPACT_FROM, COMPACT_SIGNIFICANT_DIGITS, type SypDisambiguation } from '@quorvelane/domain/currencyNames';
import { createOrdinalFormatter, type OrdinalFormatter } from '#/utils/arabicOrdinal';
import { memoize } from '#/utils/memoize';
import type { DecimalMark } from '#/utils/toPlainNumbers';
import { withLazyProperties } from '#/utils/withLazyProperties';
import { type HourCycle, hour12Option } from './buildLocaleTag';
import { createDatePickerFormatters } from './datePickerFormatters';
import { formatRangeSafe } from './formatRangeSafe';

export type CurrencyNotation = 'standard' | 'compact';

/**
 * The locale may carry extensions, as "ar-SY-u-nu-latn" does. They alone choose the digits, as no
 * formatter here is given a numbering system as an option.
 */
export type LocaleSettings = {
  locale: string;
  hourCycle?: HourCycle;
  currencyNotation?: CurrencyNotation;
  sypDisambiguation?: SypDisambiguation;
  /** The device's own when it is left out, or unknown to the locale services. */
  timeZone?: string;
};

const isKnownZone = (timeZone: string) => {
  try {
    // The constructor throws a RangeError for an unknown zone, and that alone decides: an object
    // that was made is truthy.
    return Boolean(new Intl.DateTimeFormat('en', { timeZone }));
  } catch {
    return false;
  }
};

/** "كانون الأول" as everybody writes it where there is little room: "ك١". Locale services know no short form. */
export const shortenMonths = (text: string, locale: string): string =>
  text.replace(
    /(كانون|تشرين) (الأول|الثاني)/,
    (_, name: string, place: string) => `${name[0]}${new Intl.NumberFormat(locale).format(place === 'الأول' ? 1 : 2)}`,
  );

/**
 * Keeps an amount from being broken across two lines between its thousands.
 */
const NO_BREAK_SPACE = '\u00a0';

/**
 * Amounts have no decimals or both: "732.4" above "600.36" reads like another size of number. In Tunisia and Libya, a
 * blank divides their thousands, and not a point as the locale services have it: "45.000" are 45 dinars there.
 */
const makeAmountFormatter = (locale: string, options: Intl.NumberFormatOptions = {}) => {
  // Minimum and maximum are equal, so an amount shows exactly no decimals or exactly two: at most
  // two formatters per locale and options.
  const withDecimals = memoize(
    (digits: 0 | 2) =>
      new Intl.NumberFormat(locale, { ...options, minimumFractionDigits: digits, maximumFractionDigits: digits }),
  );
  // 732.4 is no whole number and becomes "732.40", while 600 stays "600". Rounding comes before
  // the test, because 12.001 would otherwise be written as "12.00".
  const fitting = (amount: number) => withDecimals(Number.isInteger(roundToCents(amount)) ? 0 : 2);
  // Finds the region inside a longer tag as well, such as "ar-TN-u-nu-latn".
  if (!/-(TN|LY)\b/.test(locale)) {
    return {
      format: (amount: number) => fitting(amount).format(amount),
      formatToParts: (amount: number) => fitting(amount).formatToParts(amount),
    };
  }
  // Only the marks between thousands are exchanged; the decimal mark is a part of another type and
  // stays. "45.000" becomes "45 000".
  const formatToParts = (amount: number) =>
    fitting(amount)
      .formatToParts(amount)
      .map((part) => (part.type === 'group' ? { ...part, value: NO_BREAK_SPACE } : part));
  // The text is joined from the same parts that formatToParts returns, so the two cannot differ.
  const joined = (parts: readonly Intl.NumberFormatPart[]) => parts.map(({ value }) => value).join('');
  return { format: (amount: number) => joined(formatToParts(amount)), formatToParts };
};

/**
 * What has to exist at once: plain values, and functions whose formatters are made at their first
 * call. The defaults apply to settings left out, not to null.
 */
const makeBase = ({
  locale,
  hourCycle,
  currencyNotation = 'standard',
  sypDisambiguation = 'all',
  timeZone,
}: LocaleSettings) => {
  // Without an hour cycle the spread adds nothing, and the locale decides between 12 and 24 hours.
  const time = { hour: 'numeric', minute: 'numeric', ...hour12Option(hourCycle) } as const;
  // The zone comes last, so no options can replace it. Undefined means the zone of the runtime.
  const dates = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(locale, { ...options, timeZone });
  // Wrapped in a function so that the formatter is made with the first range of times, not with
  // the record.
  const hourMinuteFormatter = memoize(() => dates(time));

  return {
    locale,
    timeZone,
    direction: locale.startsWith('ar') ? ('rtl' as const) : ('ltr' as const),
    currencyNotation,
    sypDisambiguation,
    chipDateFormatterOf: (() => {
      // Two flags allow four formatters. Spreading false adds no option, so a flag that is off
      // leaves its part out.
      const make = memoize((withYear: boolean, withTime: boolean) => {
        const formatter = dates({
          weekday: 'short',
          day: 'numeric',
          month: 'short',
          ...(withYear && { year: 'numeric' }),
          ...(withTime && time),
        });
        // The months are shortened in the finished text, and so the result offers format but no
        // formatToParts.
        return { format: (moment: Date | number) => shortenMonths(formatter.format(moment), locale) };
      });
      // The defaults are filled in before the memoized function is called: a flag left out and a
      // flag set to false share one formatter.
      return ({ withYear = false, withTime = false } = {}) => make(withYear, withTime);
    })(),
    hourMinuteFormatterOf: memoize((isHour12: boolean) =>
      dates({ hour: '2-digit', minute: '2-digit', hour12: isHour12 }),
    ),
    currencyFormatterOf: (() => {
      // The notation is the caller's argument; the currencyNotation of the settings is not
      // consulted here and has to be passed by whoever wants it.
      const make = memoize(
        (currency: string, signDisplay: Intl.NumberFormatOptions['signDisplay'], notation: CurrencyNotation) => {
          const options = { style: 'currency', currency, signDisplay, useGrouping: true } as const;
          const whole = makeAmountFormatter(locale, options);
          if (notation === 'standard') return whole;
          // One digit is left to stand before the decimal mark: were COMPACT_SIGNIFICANT_DIGITS 3,
          // there would be at most two decimals. The minimum of 0 spares trailing zeros.
          const short = new Intl.NumberFormat(locale, {
            ...options,
            notation,
            minimumFractionDigits: 0,
            maximumFractionDigits: COMPACT_SIGNIFICANT_DIGITS - 1,
          });
          // Small amounts are written in full even in compact notation. The absolute value makes a
          // debt switch at the same size as a credit, and COMPACT_FROM itself is already short.
          const fitting = (amount: number) => (Math.abs(amount) < COMPACT_FROM ? whole : short);
          return {
            format: (amount: number) => fitting(amount).format(amount),
            formatToParts: (amount: number) => fitting(amount).formatToParts(amount),
          };
        },
      );
      return (
        currency: string,
        signDisplay: Intl.NumberFormatOptions['signDisplay'] = 'auto',
        notation: CurrencyNotation = 'standard',
      ) => make(currency, signDisplay, notation);
    })(),
    listFormatterOf: memoize(
      (type: 'conjunction' | 'disjunction' | 'unit') => new Intl.ListFormat(locale, { style: 'long', type }),
    ),
    // Start and end are written in the zone and hour cycle of the settings, as single times are.
    formatTimeRange: (start: Date, end: Date) => formatRangeSafe(hourMinuteFormatter(), start, end),
  };
};

/**
 * Declared by hand, with only the units and the one method needed here.
 */
type Duration = { hours?: number; minutes?: number; days?: number };
type DurationFormatter = { format: (duration: Duration) => string };

/** Made when first read: no screen needs all of them. */
const makeLazy = ({ locale, hourCycle, timeZone }: LocaleSettings) => {
  const hour12 = hour12Option(hourCycle);
  const time = { hour: 'numeric', minute: 'numeric', ...hour12 } as const;
  // Returns a function and not a formatter, unlike its namesake in makeBase. Members of this
  // record have to be functions, or they would be made together with it.
  const dates = (options?: Intl.DateTimeFormatOptions) => () =>
    new Intl.DateTimeFormat(locale, { ...options, timeZone });
  // Fixed to UTC whatever the settings say: Date.UTC(2026, 0, 1, 9, 30) is written as half past
  // nine everywhere.
  const clocks = (options: Intl.DateTimeFormatOptions) => () =>
    new Intl.DateTimeFormat(locale, { ...options, timeZone: 'UTC' });
  return {
    dayFormatter: dates({ weekday: 'long' }),
    weekdayShortFormatter: dates({ weekday: 'short' }),
    monthShortFormatter: dates({ month: 'short' }),
    numericDateFormatter: dates(),
    numericDateWithWeekdayFormatter: dates({ weekday: 'long', year: 'numeric', month: 'numeric', day: 'numeric' }),
    dayMonthNumericFormatter: dates({ day: 'numeric', month: 'numeric' }),
    dayMonthFormatter: dates({ day: 'numeric', month: 'long' }),
    fullDateFormatter: dates({ weekday: 'long', year: 'numeric', month: 'long', day: 'numeric' }),
    longDateTimeFormatter: dates({ year: 'numeric', month: 'long', day: 'numeric', ...time }),
    mediumDateTimeFormatter: dates({ dateStyle: 'medium', timeStyle: 'short' }),
    eventDateFormatter: dates({ month: 'long', year: 'numeric', weekday: 'long', day: 'numeric', ...time }),
    monthYearFormatter: dates({ month: 'long', year: 'numeric' }),
    yearFormatter: dates({ year: 'numeric' }),
    dateFormatter: dates({ day: 'numeric' }),
    hourMinuteFormatter: dates(time),
    hourFormatter: dates({ hour: 'numeric', ...hour12 }),
    /** For times of day, which belong to no date and no zone: it writes what `Date.UTC` made. */
    clockFormatter: clocks(time),
    /** `clockFormatter` for whole hours. */
    clockHourFormatter: clocks({ hour: 'numeric', ...hour12 }),
    dateWithoutTimeFormatter: dates({ month: 'long', year: 'numeric', day: 'numeric' }),
    regularFormatter: dates({ day: 'numeric', month: 'long', year: 'numeric' }),
    /** "قبل ٣ أيام" */
    relativeTimeFormatter: () => new Intl.RelativeTimeFormat(locale),
    // The cast tells TypeScript of a constructor that it may not know. It is looked up when this
    // function runs, not when the record is made.
    durationFormatter: (): DurationFormatter =>
      new (
        Intl as unknown as { DurationFormat: new (locale: string, options: object) => DurationFormatter }
      ).DurationFormat(locale, { style: 'long' }),
    // 12345 stays "12345", without a mark between its thousands; amountFormatter sets one.
    numberFormatter: () => new Intl.NumberFormat(locale, { useGrouping: false }),
    /** For amounts whose currency stands beside them, and for counts of many thousands. */
    amountFormatter: () => makeAmountFormatter(locale),
    /** What begins the decimals of numbers in western digits. */
    decimalMark: (): DecimalMark => (new Intl.NumberFormat(locale).format(1.5).includes(',') ? ',' : '.'),
    // Takes a fraction and writes whole percents: 0.256 becomes 26%. With shareFormatter, a third
    // becomes 33.33%.
    percentFormatter: () => new Intl.NumberFormat(locale, { style: 'percent', maximumFractionDigits: 0 }),
    /** For agreed shares, which may be a third. */
    shareFormatter: () => new Intl.NumberFormat(locale, { style: 'percent', maximumFractionDigits: 2 }),
    ordinal: (): OrdinalFormatter => createOrdinalFormatter(locale),
    datePickerFormatters: () => createDatePickerFormatters(locale, { hourCycle, timeZone }),
  };
};

/** Ready-made formatters for one way of writing numbers, amounts, dates and times. */
export type LocaleFormatters = ReturnType<typeof createLocaleFormatters>;

/** The same record for the same settings, for as long as the application runs. */
export const createLocaleFormatters = memoize(({ timeZone, ...rest }: LocaleSettings) => {
  // A zone that Intl rejects would make the date formatters throw. Undefined in its place lets
  // them use the device's zone.
  const settings = { ...rest, timeZone: timeZone && isKnownZone(timeZone) ? timeZone : undefined };
  return withLazyProperties(makeBase(settings), makeLazy(settings));
});
