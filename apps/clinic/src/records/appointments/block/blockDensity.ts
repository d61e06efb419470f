/** How much a block has room for, from its colour alone to all that is known. */
const DENSITIES = ['bar', 'tiny', 'line', 'full'] as const;
export type BlockDensity = (typeof DENSITIES)[number];

const FULL_FROM_MINUTES = 60;
const FROM_HEIGHT = { full: 40, line: 18, tiny: 8 };
const DECORATED_LINE_HEIGHT = 28;

/** Of a block that is a bar. */
export const BAR_MIN_HEIGHT = 4;

const densityOfLength = (minutes: number | null): BlockDensity =>
  minutes === null || minutes >= FULL_FROM_MINUTES ? 'full' : 'line';

const densityOfHeight = (height: number): BlockDensity => {
  if (height >= FROM_HEIGHT.full) return 'full';
  if (height >= FROM_HEIGHT.line) return 'line';
  return height >= FROM_HEIGHT.tiny ? 'tiny' : 'bar';
};

type Block = {
  /** Settles it, whatever the block's size: true for one line, false for everything. */
  compact?: boolean;
  /** Null while they are unknown. */
  minutes: number | null;
  drawnHeight: number | null;
};

export const blockDensity = ({ compact, minutes, drawnHeight }: Block): BlockDensity => {
  if (compact !== undefined) return compact ? 'line' : 'full';
  const allowed = [densityOfLength(minutes), drawnHeight === null ? 'full' : densityOfHeight(drawnHeight)] as const;
  return DENSITIES.find((density) => allowed.includes(density)) ?? 'full';
};

/** Whether there is room for what is pinned to a block's corner. */
export const showsCornerDecorations = (density: BlockDensity, drawnHeight: number | null): boolean =>
  density === 'full' || (density === 'line' && (drawnHeight === null || drawnHeight >= DECORATED_LINE_HEIGHT));
