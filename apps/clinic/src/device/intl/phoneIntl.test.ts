/*
 * Takes locale services away from the engine, lets the polyfills bring them back, and compares
 * their texts with those of the engine's own formatters. The tests share one changed `Intl` and
 * depend on their order: the first installs the services that the other two use, and the last also
 * replaces `NumberFormat`. Everything is put back at the end.
 */
import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import { currencySymbol } from '@quorvelane/domain/currencyNames';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { polyfillIntl } from './index.ts';
import { polyfillNumbers } from './polyfillNumbers.ios.ts';

const MISSING = ['PluralRules', 'ListFormat', 'RelativeTimeFormat', 'Locale', 'DisplayNames', 'DurationFormat'];
/**
 * Held before anything is deleted or replaced, as they write the expected texts.
 */
const { NumberFormat, RelativeTimeFormat } = Intl;
/**
 * The prototypes belong here because replacing number formats also replaces `toLocaleString`.
 */
const changed = [Intl, Number.prototype, BigInt.prototype].map(
  (owner) => [owner, Object.getOwnPropertyDescriptors(owner)] as const,
);

/** As on an iPhone, which knows no parts, and has an own mind of digits, length and signs. */
class PlainNumberFormat {
  format: Intl.NumberFormat['format'];
  resolvedOptions: Intl.NumberFormat['resolvedOptions'];
  static supportedLocalesOf = NumberFormat.supportedLocalesOf;
  constructor(locale?: string, { notation, signDisplay, ...options }: Intl.NumberFormatOptions = {}) {
    // Drops the wishes for digits, so "ar-SY-u-nu-arab" is treated as "ar-SY". Notation and sign
    // display were left out above.
    const whole = new NumberFormat(locale?.split('-u-')[0], options);
    this.format = whole.format;
    this.resolvedOptions = () => whole.resolvedOptions();
  }
}

/**
 * Three tags for each country: its usual digits, Arabic ones and Western ones. "en-US" has to stay
 * first, as `tellTimes` skips it by position.
 */
const TAGS = [
  'en-US',
  ...Object.keys(COUNTRY_PRESETS).flatMap((country) =>
    ['', '-u-nu-arab', '-u-nu-latn-hc-h12'].map((extension) => `ar-${country}${extension}`),
  ),
];
const AMOUNT = { style: 'currency', currency: 'USD', minimumFractionDigits: 0, maximumFractionDigits: 2 } as const;
const WAYS: Intl.NumberFormatOptions[] = [
  {},
  { useGrouping: false },
  { style: 'percent', maximumFractionDigits: 2 },
  AMOUNT,
  { ...AMOUNT, signDisplay: 'exceptZero' },
  { ...AMOUNT, notation: 'compact' },
  { notation: 'compact', maximumFractionDigits: 2 },
];
/**
 * Zero shows whether "exceptZero" leaves out the sign, and 1,950,000 whether a compact number
 * keeps two decimals, as in 1.95 million.
 */
const NUMBERS = [0, 7, -0.25, 1234.56, 1_950_000];

/** Without marks of direction, and with one percent sign: which stands where changes with each year's locale data. */
const plain = (text: string) => text.replace(/[\u200e\u200f\u061c]/g, '').replace('٪', '%');
/**
 * Each row begins with its tag and options, so that a failed comparison tells which format
 * differs.
 */
const writeAll = (Format: typeof NumberFormat) =>
  TAGS.flatMap((tag) =>
    WAYS.map((way) => [tag, JSON.stringify(way), ...NUMBERS.map((n) => plain(new Format(tag, way).format(n)))]),
  );
/**
 * Leaves out English, for which `polyfillIntl` loads no relative times.
 */
const tellTimes = (Format: typeof RelativeTimeFormat) =>
  TAGS.slice(1).map((tag) => [tag, new Format(tag).format(-30, 'minute'), new Format(tag).format(5, 'day')]);

beforeAll(() => {
  for (const name of MISSING) Reflect.deleteProperty(Intl, name);
});
afterAll(() => {
  for (const [owner, properties] of changed) Object.defineProperties(owner, properties);
});

it('tells times in the digits of the clinic, on Android', async () => {
  await polyfillIntl('ar');
  // Here the import without a platform's ending leads to the `polyfillNumbers` that does nothing.
  expect(Intl.NumberFormat).toBe(NumberFormat);
  expect(tellTimes(Intl.RelativeTimeFormat)).toEqual(tellTimes(RelativeTimeFormat));
});

it('knows countries by both names by which people look for them', () => {
  const names = ['ar', 'en'].map((language) => new Intl.DisplayNames(language, { type: 'region' }).of('DE'));
  expect(names).toEqual(['ألمانيا', 'Germany']);
});

it('writes numbers and amounts on iPhones as browsers do', async () => {
  // Has to be configurable and writable: the polyfill replaces it next, and `afterAll` defines the
  // original again.
  Object.defineProperty(Intl, 'NumberFormat', { value: PlainNumberFormat, configurable: true, writable: true });
  await polyfillNumbers();
  expect(writeAll(Intl.NumberFormat)).toEqual(writeAll(NumberFormat));
  // `RelativeTimeFormat` is still that of the first test, but the numbers in its texts now come
  // from the new `NumberFormat`.
  expect(tellTimes(Intl.RelativeTimeFormat)).toEqual(tellTimes(RelativeTimeFormat));
  expect(currencySymbol('USD', 'ar-SY', 'all')).toBe('US$');
  expect((1500).toLocaleString('ar-SY')).toBe('١٬٥٠٠');
});
