/*
 * Pins the Arabic wording at the edges of each plural form: 1, 2, 3, 10 and 11, and counts below
 * one.
 */
import { expect, it } from 'vitest';
import { formatDaysAr, formatDeletionDateAr, formatSecondsAr } from './arabicCounts';

const locale = 'ar-SY-u-nu-latn';

it.each([
  [-3, 'أقل من يوم', 'ثانية واحدة'],
  [0, 'أقل من يوم', 'ثانية واحدة'],
  [1, 'يوم واحد', 'ثانية واحدة'],
  [2, 'يومين', 'ثانيتين'],
  [3, '3 أيام', '3 ثوانٍ'],
  [10, '10 أيام', '10 ثوانٍ'],
  [11, '11 يومًا', '11 ثانية'],
])('%i days and seconds in words', (count, days, seconds) => {
  expect([formatDaysAr(count, locale), formatSecondsAr(count, locale)]).toEqual([days, seconds]);
});

it('writes the date of a deletion in full', () => {
  // Months count from zero, so 2 is March; the pattern leaves the month's name open, since it may
  // differ between runtimes.
  const date = formatDeletionDateAr(new Date(2026, 2, 5), locale);
  expect(date).toMatch(/5 \S+ 2026/);
});
