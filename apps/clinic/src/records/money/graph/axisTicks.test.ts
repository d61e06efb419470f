/*
 * Checks that a tick label keeps the largest unit of an amount, and that ticks are round amounts
 * within the range of the bars. Plain `String` formats the numbers.
 */
import { expect, it } from 'vitest';
import { formatTick, ticksBetween } from './axisTicks';

it.each([
  [250_000, '250\nألف'],
  [2_500_000, '2\nمليون'],
  [3_000_000_000, '3\nمليار'],
  [1_500, '1\nألف'],
  [950, '900'],
  [45, '45'],
  [0, 'صفر'],
  [-20, 'صفر'],
])('names %s by its largest part', (value, text) => {
  expect(formatTick(value, String)).toBe(text);
});

// From 0 to 1.5, half the height gives a step of 0.5; of 0.5 and 1, only the integer stays.
it.each([
  [-620, 1_165, [1_000, -500]],
  [0, 14, [5, 10]],
  [-40, 302_000, [100_000, 200_000]],
  [-4_600, 950, [500, -4_000]],
  [-2_400_000, 0, [-1_000_000, -2_000_000]],
  [0, 2, [1, 2]],
  [0, 1.5, [1]],
  [0, 0.4, []],
  [0, 0, []],
])('chooses round amounts for the axis of bars from %s to %s', (lowest, highest, ticks) => {
  expect(ticksBetween(lowest, highest)).toEqual(ticks);
});
