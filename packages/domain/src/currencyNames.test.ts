/*
 * Checks how currencies are named and marked, which code number formatters get, and how amounts
 * are shortened.
 */
import { expect, it } from 'vitest';
import {
  currencyLongName,
  currencyNarrowNamesFor,
  currencySymbol,
  intlCurrencyCodeFor,
  toCompactDisplayValue,
} from './currencyNames.ts';

it('tells the two Syrian pounds apart, and no others', () => {
  const shown = (mode: 'all' | 'old') =>
    ['SYP', 'SYP_adjusted2026', 'USD'].map((code) => [
      currencyLongName(code, 'ar-SY', mode),
      currencyNarrowNamesFor(mode)[code],
    ]);
  const old = ['ليرة سورية قديمة', 'ل.س قديمة'];
  const dollar = ['دولار أمريكي', 'دولار'];
  expect(shown('old')).toEqual([old, ['ليرة سورية', 'ل.س'], dollar]);
  expect(shown('all')).toEqual([old, ['ليرة سورية جديدة', 'ل.س جديدة'], dollar]);
  // The mark stays Arabic in an English locale, for it depends on the code and the mode alone.
  expect(currencySymbol('SYP', 'en-US', 'old')).toBe('SYP قديمة');
  expect(currencySymbol('USD', 'en-US', 'all')).toBe('$');
});

it.each([
  ['EUR', 'USD', 'EUR'],
  ['SYP_adjusted2026', 'USD', 'SYP'],
  ['', 'SYP_adjusted2026', 'SYP'],
  ['euro', '', 'USD'],
])('a formatter can write "%s" (or else "%s") as %s', (currency, fallback, code) => {
  expect(intlCurrencyCodeFor(currency, fallback)).toBe(code);
  // `Intl.NumberFormat` throws on a malformed code such as "SYP_adjusted2026", so the result is
  // tried on a real one.
  expect(() => new Intl.NumberFormat('ar', { style: 'currency', currency: code })).not.toThrow();
});

it('shortens big amounts alone', () => {
  // 999.99 is under the threshold and keeps its cents; three digits would make it 1000.
  expect([1945500, -12345, 999.99, 0.004, -0.004].map(toCompactDisplayValue)).toEqual([1950000, -12300, 999.99, 0, 0]);
});
