import { expect, it } from 'vitest';
import { formatTick, ticksUpTo } from './axisTicks';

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

it.each([
  [302_000, [100_000, 200_000, 300_000]],
  // Half a million more would be called "1 million" as well.
  [1_600_000, [1_000_000]],
  [950, [300, 600, 900]],
  [2, [1, 2]],
  [0.4, []],
  [0, []],
])('puts round amounts beside bars of up to %s', (highest, ticks) => {
  expect(ticksUpTo(highest)).toEqual(ticks);
});
