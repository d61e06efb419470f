import { numToWordsParts } from '../../../utils/numToWords';

const MOST_TICKS = 3;
const NICE_STEPS = [1, 2, 3, 4, 5];

const SCALES: Readonly<Record<string, string>> = {
  thousands: 'ألف',
  millions: 'مليون',
  billions: 'مليار',
  trillions: 'ترليون',
};

/** An amount by its largest part alone: 250 over "ألف". */
export const formatTick = (value: number, formatNumber: (value: number) => string): string => {
  const [largest] = numToWordsParts(value);
  return largest ? `${formatNumber(largest.value)}\n${SCALES[largest.type] ?? ''}`.trim() : 'صفر';
};

const isToldWhole = (value: number) => numToWordsParts(value).length === 1;

/** Round amounts up to the highest, few enough to be read, and only such as their label tells whole. */
export const ticksUpTo = (highest: number): number[] => {
  if (!(highest >= 1)) return [];
  const power = 10 ** Math.floor(Math.log10(highest / MOST_TICKS));
  const steps = [power, power * 10].flatMap((unit) => NICE_STEPS.map((nice) => Math.max(1, nice * unit)));
  for (const step of steps) {
    const ticks = Array.from({ length: Math.floor(highest / step) }, (_, index) => step * (index + 1));
    if (ticks.length <= MOST_TICKS && ticks.every(isToldWhole)) return ticks;
  }
  return [];
};
