import { numToWordsParts } from '#/utils/numToWords';

const SCALES: Readonly<Record<string, string>> = {
  thousands: 'ألف',
  millions: 'مليون',
  billions: 'مليار',
  trillions: 'ترليون',
};

/** An amount by its largest part alone: 250 in one line, "ألف" below. */
export const formatTick = (value: number, formatNumber: (value: number) => string): string => {
  const [largest] = numToWordsParts(value);
  return largest ? `${formatNumber(largest.value)}\n${SCALES[largest.type] ?? ''}`.trim() : 'صفر';
};

/** Steps that `formatTick` writes without a loss, as it does their doubles. */
const ROUND = [5, 4, 3, 2, 1];

/** One or two round amounts up to the highest. */
const ticksUpTo = (highest: number, count: 1 | 2): number[] => {
  if (highest < 1) return [];
  const power = 10 ** Math.floor(Math.log10(highest / count));
  const step = power * (ROUND.find((round) => round * power <= highest / count) ?? 1);
  return [step, 2 * step].slice(0, count).filter(Number.isInteger);
};

/** A side that is lower than this share of the other gets no line: it would touch the line of zero. */
const LOW_SHARE = 0.2;

/** The lines beside that of zero: one above and one below, or two where all bars are on one side. */
export const ticksBetween = (lowest: number, highest: number): number[] => {
  const [above, below] = [Math.max(0, highest), Math.max(0, -lowest)];
  const [isLowAbove, isLowBelow] = [above < below * LOW_SHARE, below <= above * LOW_SHARE];
  return [
    ...(isLowAbove ? [] : ticksUpTo(above, isLowBelow ? 2 : 1)),
    ...(isLowBelow ? [] : ticksUpTo(below, isLowAbove ? 2 : 1)).map((tick) => -tick),
  ];
};
