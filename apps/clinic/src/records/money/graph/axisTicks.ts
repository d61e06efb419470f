import { numToWordsParts } from '#/utils/numToWords';

const SCALES: Readonly<Record<string, string>> = {
  thousands: 'ألف',
  millions: 'مليون',
  billions: 'مليار',
  trillions: 'ترليون',
};

/** Formats an amount with its largest unit only, on two lines: 250, and "ألف" below. */
export const formatTick = (value: number, formatNumber: (value: number) => string): string => {
  const [largest] = numToWordsParts(value);
  return largest ? `${formatNumber(largest.value)}\n${SCALES[largest.type] ?? ''}`.trim() : 'صفر';
};

/** Leading digits of ticks. `formatTick` formats these and their doubles without rounding. */
const ROUND = [5, 4, 3, 2, 1];

/** One or two round amounts up to the highest. */
const ticksUpTo = (highest: number, count: 1 | 2): number[] => {
  if (highest < 1) return [];
  const power = 10 ** Math.floor(Math.log10(highest / count));
  const step = power * (ROUND.find((round) => round * power <= highest / count) ?? 1);
  return [step, 2 * step].slice(0, count).filter(Number.isInteger);
};

/** A side that is smaller than this share of the other gets no line, which would touch the zero line. */
const LOW_SHARE = 0.2;

/** The lines besides the zero line: one above and one below, or two on one side if the other has at most low bars. */
export const ticksBetween = (lowest: number, highest: number): number[] => {
  const [above, below] = [Math.max(0, highest), Math.max(0, -lowest)];
  const [isLowAbove, isLowBelow] = [above < below * LOW_SHARE, below <= above * LOW_SHARE];
  return [
    ...(isLowAbove ? [] : ticksUpTo(above, isLowBelow ? 2 : 1)),
    ...(isLowBelow ? [] : ticksUpTo(below, isLowAbove ? 2 : 1)).map((tick) => -tick),
  ];
};
