/*
 * Checks the interval arithmetic with small hour numbers instead of epoch milliseconds, which
 * works because the functions only compare, add and subtract. `spans` reads intervals from short
 * text and `write` turns results back into it. The results are computed while the table is built,
 * before its tests run.
 */
import { expect, it } from 'vitest';
import type { Interval } from './interval';
import {
  inflate,
  intersectIntervals,
  mergeIntervals,
  overlaps,
  saturatedIntervals,
  subtractIntervals,
} from './intervals';

/** "9-12.5 14-17": hours of a day. */
const spans = (text: string): Interval[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((span) => {
      // "16.5-18" becomes 16.5 and 18. The hyphen separates the two, so negative hours can't be
      // written.
      const [start = 0, end = 0] = span.split('-').map(Number);
      return { start, end };
    });
/**
 * Keeps the order of the intervals, so comparing the text also checks the sorting.
 */
const write = (intervals: readonly Interval[]) => intervals.map(({ start, end }) => `${start}-${end}`).join(' ');

// In the rows about full times, 9-10 and 9.5-10.5 share just 9.5-10. With a capacity of one,
// 10.5-11 joins on as well, which gives 9-11.
it.each([
  ['joins what touches or overlaps', mergeIntervals(spans('13-17 9-11 10-13 20-20 19-18 18-19')), '9-17 18-19'],
  ['takes breaks out', subtractIntervals(spans('9-17'), spans('16.5-18 12-13')), '9-12 13-16.5'],
  [
    'cuts several spans at once',
    subtractIntervals(spans('14-18 8-12'), spans('11-15 17-17.5 7-9')),
    '9-11 15-17 17.5-18',
  ],
  ['leaves nothing of what is covered', subtractIntervals(spans('9-12'), spans('8-10 10-13')), ''],
  ['keeps what both have', intersectIntervals(spans('14-18 8-12'), spans('10-16')), '10-12 14-16'],
  ['shares nothing where spans only touch', intersectIntervals(spans('8-12'), spans('12-16')), ''],
  ['finds where two are full', saturatedIntervals(spans('9-10 9.5-10.5 10.5-11'), 2, { start: 0, end: 24 }), '9.5-10'],
  ['finds where one is full', saturatedIntervals(spans('9-10 9.5-10.5 10.5-11'), 1, { start: 0, end: 24 }), '9-11'],
  ['looks only at the range', saturatedIntervals(spans('8-10 9-12 14-15'), 1, { start: 9, end: 11 }), '9-11'],
  ['is full without any room', saturatedIntervals([], 0, { start: 9, end: 11 }), '9-11'],
  ['widens on both sides', [inflate({ start: 9, end: 10 }, 1), inflate({ start: 9, end: 10 }, -1)], '8-11 9-10'],
])('%s', (_name, result, expected) => {
  expect(write(result)).toBe(expected);
});

// Ends are exclusive, so 9-12 and 12-14 share nothing, while 11-13 shares an hour with each.
it('does not count spans that only touch as overlapping', () => {
  const [morning, noon, early] = [
    { start: 9, end: 12 },
    { start: 12, end: 14 },
    { start: 11, end: 13 },
  ];
  expect([overlaps(morning, noon), overlaps(morning, early), overlaps(early, noon)]).toEqual([false, true, true]);
});
