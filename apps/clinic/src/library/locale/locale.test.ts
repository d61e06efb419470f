/*
 * Checks how a clinic's stored choices become a locale tag, and how times, dates, amounts and
 * ranges are then written. Amounts are also read back, so that writing and parsing stay in step.
 * The last tests use a hand-made formatter without `formatRange` that counts its calls, which
 * exposes the fallback for ranges and the caches for times of day.
 */
import { type CountryPreset, presetFor } from '@quorvelane/domain/countryPresets';
import { expect, it } from 'vitest';
import { evaluateExpression } from '#/utils/evaluateExpression';
import { buildLocaleTag, type ClinicLocale, type HourCycle } from './buildLocaleTag';
import { createLocaleFormatters } from './createLocaleFormatters';
import { formatRangeSafe } from './formatRangeSafe';
import { formatTimeOfDayCached, formatTimeOfDayPartsCached, formatTimeOfDayRangeCached } from './timeOfDayTexts';

// The enclosing tag asks for Latin digits, yet rows without a known numbering system expect no
// `nu` part: that choice isn't inherited. `h24` becomes `h23`, `follow_device` takes the device's
// `h12`, and an unknown value such as `beats` counts as `follow_device`.
it.each<[ClinicLocale, HourCycle | null, string, HourCycle | undefined]>([
  [{ locale: 'ar_EG', numbering_system: 'arab', hour_cycle: 'h12' }, 'h23', 'ar-EG-u-nu-arab-hc-h12', 'h12'],
  [{ locale: 'ar_SY', numbering_system: 'latn', hour_cycle: 'h24' }, null, 'ar-SY-u-nu-latn-hc-h23', 'h23'],
  [{ locale: 'ar_SY', numbering_system: 'follow_locale', hour_cycle: 'follow_locale' }, 'h12', 'ar-SY', undefined],
  [{ locale: 'ar_IQ', hour_cycle: 'follow_device' }, 'h12', 'ar-IQ-u-hc-h12', 'h12'],
  [{}, null, 'ar-SY', undefined],
  // As a newer version may have stored it.
  [{ locale: 'ar_SY', numbering_system: 'roman_numerals', hour_cycle: 'beats' }, 'h12', 'ar-SY-u-hc-h12', 'h12'],
])('writes as the clinic wants: %j on a device with %s', (clinic, deviceHourCycle, locale, hourCycle) => {
  expect(buildLocaleTag(clinic, { enclosing: 'ar-SY-u-nu-latn', deviceHourCycle })).toMatchObject({
    locale,
    hourCycle,
  });
});

const settings = { locale: 'ar-SY-u-nu-latn-hc-h23', hourCycle: 'h23' } as const;

it('makes each formatter once', () => {
  const formatters = createLocaleFormatters(settings);
  // The spread makes another object with equal values, so formatters must be kept by value, not by
  // object identity.
  expect(createLocaleFormatters({ ...settings })).toBe(formatters);
  expect(formatters.hourMinuteFormatter).toBe(formatters.hourMinuteFormatter);
  expect(formatters.chipDateFormatterOf()).toBe(formatters.chipDateFormatterOf({ withTime: false }));
});

it('writes times, dates and ordinals for a clinic', () => {
  const formatters = createLocaleFormatters(settings);
  expect(formatters.direction).toBe('rtl');
  expect(formatters.hourMinuteFormatter.format(new Date(2026, 0, 1, 15, 5))).toBe('15:05');
  expect(formatters.chipDateFormatterOf().format(new Date(2026, 0, 1))).toBe('الخميس، 1 ك2');
  expect(formatters.ordinal(2, { gender: 'feminine' })).toBe('الثانية');
  expect(formatters.ordinal(11)).toBe(new Intl.NumberFormat('ar-SY').format(11));
});

// 12.999 is rounded to two decimals first and is then whole, hence 13 and not 13.00.
it.each([
  [600, '600', '600'],
  [732.4, '732.40', '732.40'],
  [-600.36, '-600.36', '-600.36'],
  [12.999, '13', '13'],
  [1500.5, '1,500.50', '1.5'],
  [2000, '2,000', '2'],
])('writes an amount without decimals or with both: %d', (amount, whole, compact) => {
  const { amountFormatter, currencyFormatterOf } = createLocaleFormatters({ locale: 'ar-SY-u-nu-latn' });
  // Leaves only Western digits, separators and the minus, so currency signs, the word for thousand
  // and direction marks don't matter: 1500.5 in compact form is 1.5.
  const digitsOf = (text: string) => text.replace(/[^\d.,-]/g, '');
  const of = (notation: 'standard' | 'compact') => currencyFormatterOf('USD', 'auto', notation);
  expect(digitsOf(amountFormatter.format(amount))).toBe(whole);
  expect(digitsOf(of('standard').format(amount))).toBe(whole);
  const parts = of('compact').formatToParts(amount);
  expect(digitsOf(parts.map(({ value }) => value).join(''))).toBe(compact);
});

it.each(['SY', 'JO', 'LB', 'LY', 'MA', 'TN'])('reads the amounts that a clinic writes: %s', (country) => {
  const { intlLocale, currencies } = presetFor(country) as CountryPreset;
  for (const digits of ['arab', 'latn']) {
    const { amountFormatter, decimalMark } = createLocaleFormatters({ locale: `${intlLocale}-u-nu-${digits}` });
    for (const currency of currencies)
      for (const amount of [0.5, 12.38, 999, 1250, 1250.75, 45000, 1250500]) {
        const text = amountFormatter.format(amount);
        // The text stands on both sides so that a failure shows which writing was misread.
        expect([text, evaluateExpression(text, decimalMark, currency)]).toEqual([text, amount]);
      }
  }
});

/** As on phones that can't write ranges. */
const plainFormatter = () => {
  const whole = new Intl.DateTimeFormat('en', {
    hour: 'numeric',
    minute: 'numeric',
    hour12: false,
    timeZone: 'UTC',
  });
  const written = { count: 0 };
  const counted = (date?: Date | number) => {
    written.count++;
    return whole.format(date);
  };
  // `formatToParts` is a prototype method and needs its receiver, hence `bind`. Its calls aren't
  // counted.
  return {
    formatter: { format: counted, formatToParts: whole.formatToParts.bind(whole) } as Intl.DateTimeFormat,
    written,
  };
};
const at = (day: number, hour: number, minute = 0) => Date.UTC(2026, 4, day, hour, minute);

it('writes a range also where the phone cannot', () => {
  const { formatter } = plainFormatter();
  expect(formatRangeSafe(formatter, at(1, 22), at(2, 2, 30))).toBe('\u200f22:00 – 02:30');
  // The end is a day later at the same hour. Both ends read 22:00, so the text is written once,
  // without a dash.
  expect(formatRangeSafe(formatter, at(1, 22), at(2, 22))).toBe('\u200f22:00');
});

it('writes each time of day once for all blocks of a calendar', () => {
  const { formatter, written } = plainFormatter();
  // 545 is 9 × 60 + 5; `Date.UTC` carries the surplus minutes over into hours.
  expect([1, 2].map(() => formatTimeOfDayCached(formatter, 545))).toEqual(['09:05', '09:05']);
  expect(written.count).toBe(1);
  // Two distinct ranges format two ends each, so 1 + 2 × 2 = 5. The second 545-600 comes from the
  // cache, but 545 itself is formatted again, because ranges don't use the texts of single times.
  for (const end of [600, 660, 600]) formatTimeOfDayRangeCached(formatter, 545, end);
  expect(written.count).toBe(5);
  const parts = formatTimeOfDayPartsCached(formatter, 1439);
  expect(parts.map(({ value }) => value).join('')).toBe('23:59');
  // Callers share one array, so none may change it in place.
  expect(formatTimeOfDayPartsCached(formatter, 1439)).toBe(parts);
});
