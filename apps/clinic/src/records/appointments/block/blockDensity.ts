/** How much a block has room for, from its colour alone to all that is known. */
const DENSITIES = ['bar', 'tiny', 'line', 'full'] as const;
export type BlockDensity = (typeof DENSITIES)[number];

const FULL_FROM_MINUTES = 60;
const FROM_HEIGHT = { full: 40, line: 18, tiny: 8 };
const DECORATED_LINE_HEIGHT = 28;

/** Of a block that is a bar. */
export const BAR_MIN_HEIGHT = 4;

const densityOfHeight = (height: number): BlockDensity => {
  if (height >= FROM_HEIGHT.full) return 'full';
  if (height >= FROM_HEIGHT.line) return 'line';
  return height >= FROM_HEIGHT.tiny ? 'tiny' : 'bar';
};

export const blockDensity = (minutes: number, drawnHeight: number): BlockDensity => {
  const allowed = [minutes >= FULL_FROM_MINUTES ? 'full' : 'line', densityOfHeight(drawnHeight)];
  return DENSITIES.find((density) => allowed.includes(density)) ?? 'full';
};

/** Whether there is room for what is pinned to a block's corner. */
export const showsCornerDecorations = (density: BlockDensity, drawnHeight: number): boolean =>
  density === 'full' || (density === 'line' && drawnHeight >= DECORATED_LINE_HEIGHT);
