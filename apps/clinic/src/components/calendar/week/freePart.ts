import type { DayTimeSpan } from '../dayTime';
import type { PlacedBlock } from '../pageLayout';
import type { FreePart } from '../weekView.types';

/** In points: room for two lines of a few words. */
const ENOUGH = { height: 48, width: 120 };
/** In points: room for one line. */
const LEAST_HEIGHT = 20;
const ROUNDING = 0.001;

/** Minutes of the day, and shares of its column's width. */
type Part = { from: number; to: number; start: number; end: number };

const partOf = ({ from, to, lane: { index, count } }: PlacedBlock): Part => ({
  from,
  to,
  start: index / count,
  end: (index + 1) / count,
});

const doOverlap = (one: Part, other: Part) =>
  one.from < other.to && one.to > other.from && one.start < other.end && one.end > other.start;

type Scale = { minuteHeight: number; columnWidth: number; minHeight: (span: DayTimeSpan) => number };

/** Finds the first part of a backdrop that has room for its words, or else the largest. */
export const freePartOf = (
  block: PlacedBlock,
  blocks: readonly PlacedBlock[],
  { minuteHeight, columnWidth, minHeight }: Scale,
): FreePart => {
  const whole = partOf(block);
  const covers = blocks
    .filter((one) => !one.isBackdrop)
    .map((one) => ({ ...partOf(one), to: Math.max(one.to, one.from + minHeight(one.span) / minuteHeight) }))
    .filter((one) => doOverlap(one, whole))
    .sort((one, other) => one.from - other.from);
  const tops = [whole.from, ...covers.map(({ to }) => to)].sort((one, other) => one - other);
  const starts = new Set([whole.start, ...covers.map(({ end }) => end)]);
  const ends = new Set([whole.end, ...covers.map(({ start }) => start)]);

  let best = { ...whole, to: whole.from };
  let most = 0;
  for (const from of tops) {
    for (const start of starts) {
      for (const end of ends) {
        const part = { from, to: whole.to, start, end };
        part.to = covers.find((one) => doOverlap(one, part))?.from ?? whole.to;
        const height = Math.min(ENOUGH.height, (part.to - from) * minuteHeight);
        const width = Math.min(ENOUGH.width, (end - start) * columnWidth);
        if (height <= 0 || height * width <= most + ROUNDING) continue;
        [best, most] = [part, height * width];
      }
    }
  }
  const [length, breadth] = [Math.max(1, whole.to - whole.from), whole.end - whole.start];
  return {
    freeTop: (best.from - whole.from) / length,
    freeHeight: (best.to - best.from) / length,
    freeStart: (best.start - whole.start) / breadth,
    freeWidth: (best.end - best.start) / breadth,
  };
};

/** Whether other blocks leave a backdrop no room for a single line of its words. */
export const isCrowded = (block: PlacedBlock, blocks: readonly PlacedBlock[], scale: Omit<Scale, 'columnWidth'>) => {
  const height = (block.to - block.from) * scale.minuteHeight;
  const { freeHeight } = freePartOf(block, blocks, { ...scale, columnWidth: ENOUGH.width });
  return height >= LEAST_HEIGHT && height * freeHeight < LEAST_HEIGHT;
};
