/*
 * Checks how typed amounts become numbers, first by a table of texts and then by what `Intl`
 * writes for four countries. The table goes through `evaluateExpression`, so sums are worked out
 * too, while the second test calls `toPlainNumbers` alone and leaves the rest to `Number`.
 */
import { expect, it } from 'vitest';
import { evaluateExpression } from './evaluateExpression';
import { type DecimalMark, toPlainNumbers } from './toPlainNumbers';

// A row holds the text, its number, the clinic's decimal mark and a currency; `undefined` in
// second place means that the text must be refused. "1.125/3" in dollars is 375, since a number
// before a division sign is no factor: its point divides thousands, and 1125 / 3 is left.
it.each<[string, number | undefined, DecimalMark?, string?]>([
  // A mark that begins the decimals, from whichever keyboard
  ['12,5', 12.5],
  ['12.5', 12.5],
  ['١٢٫٥', 12.5],
  ['۱۲٫۵', 12.5],
  ['١٢،٥', 12.5],
  ['١٢٬٥', 12.5],
  ['12,50', 12.5],
  ['0,125', 0.125],
  [',5', 0.5],
  ['1.250', 1.25],
  ['1500,250', 1500.25],
  // Thousands
  ['1,250', 1250],
  ['١٬٢٥٠', 1250],
  ['12,500', 12500],
  ['1,250,500', 1250500],
  ['1.250.500', 1250500],
  ['1\u202f250', 1250],
  ['1 250 500,75', 1250500.75],
  // Both
  ['1.250,5', 1250.5],
  ['1,250.5', 1250.5],
  ['١٬٢٥٠٫٥', 1250.5],
  ['1,250.500', 1250.5],
  ['1,250,5', 1250.5],
  // Unfinished
  ['12,', 12],
  ['1,250,', 1250],
  // Copied from an invoice
  [' \u200f1,250.50\u00a0US$ ', 1250.5],
  ['$1,250', 1250],
  ['١٬٢٥٠ ل.س.\u200f', 1250],
  ['AED 12,5', 12.5],
  // Where the clinic itself writes 1.250,5
  ['1.250', 1250, ','],
  ['1,250', 1.25, ','],
  ['12.5', 12.5, ','],
  ['١٢٫١٢٥', 12.125, ','],
  // Money without thousandths, whichever mark the clinic itself writes
  ['75.000', 75000, '.', 'SYP'],
  ['75,000', 75000, ',', 'MAD'],
  ['250.000 ل.س', 250000, '.', 'SYP_adjusted2026'],
  ['٧٥٫٠٠٠', 75000, '.', 'SYP'],
  ['1.125', 1125, '.', 'USD'],
  ['12.50', 12.5, '.', 'USD'],
  ['0.125', 0.125, '.', 'USD'],
  ['1,250.5', 1250.5, '.', 'USD'],
  // Money with thousandths, in Amman, Tunis and Casablanca
  ['7.500', 7.5, '.', 'JOD'],
  ['١٢٫٣٧٥', 12.375, '.', 'JOD'],
  ['1,250', 1250, '.', 'JOD'],
  ['1.250.500', 1250500, '.', 'KWD'],
  ['45.000', 45, ',', 'TND'],
  ['45,000', 45, ',', 'TND'],
  ['45\u00a0000', 45000, ',', 'TND'],
  ['45.000', 45, ',', 'KWD'],
  // Arithmetic
  ['1,250 + 12,5 × 2', 1275],
  ['100*1.125', 112.5, '.', 'USD'],
  ['1.125 × 100', 112.5, '.', 'USD'],
  ['4*75.000', 300000, '.', 'SYP'],
  ['250.000 ÷ 2 + 1.125', 126125, '.', 'SYP'],
  ['1.125/3', 375, '.', 'USD'],
  ['3*4.125', 12.375, '.', 'JOD'],
  // No number that anybody could be sure of
  ['12,50.3', undefined],
  ['1,25,5', undefined],
  ['22.12.2026', undefined],
  ['1,250 ألف', undefined],
  ['12 5', undefined],
])('reads %j as %s', (text, number, decimalMark, currency) => {
  expect(evaluateExpression(text, decimalMark, currency)).toBe(number);
});

it('reads what a clinic of any country writes itself', () => {
  for (const [country, mark] of [
    ['SY', '.'],
    ['MA', ','],
    ['TN', ','],
    ['AE', '.'],
  ] as const)
    for (const digits of ['arab', 'latn'])
      for (const number of [0.5, 12.125, 999.5, 1250, 1250.75, 1250500])
        for (const useGrouping of [true, false]) {
          // Arabic digits come with their own marks, ٫ and ٬, which are told apart whatever the
          // country, so just Latin digits need its mark: Morocco's "1.250,75" is read with ",".
          const text = new Intl.NumberFormat(`ar-${country}-u-nu-${digits}`, { useGrouping }).format(number);
          // The text stands on both sides so that a failure shows which one was misread.
          expect([text, Number(toPlainNumbers(text, digits === 'latn' ? mark : '.'))]).toEqual([text, number]);
        }
});
