import { blockDensity, showsCornerDecorations } from './blockDensity';

const NAME_FROM_HEIGHT = { '2xs': 12, xs: 18, sm: 28 };
const DETAIL_BELOW_FROM_HEIGHT = 50;
const TIME_FROM_HEIGHT = 72;
const WIDE = 130;
/** In less, a time would lose its first digit, and say another one. */
const TIME_FROM_WIDTH = 56;
const CORNER_FROM_WIDTH = 56;

/** From which heights and widths a block shows more than before. */
export const BLOCK_STEPS = {
  heights: [8, ...Object.values(NAME_FROM_HEIGHT), 40, DETAIL_BELOW_FROM_HEIGHT, TIME_FROM_HEIGHT],
  widths: [TIME_FROM_WIDTH, CORNER_FROM_WIDTH, WIDE],
};

export type BlockRoom = {
  isBar: boolean;
  name: keyof typeof NAME_FROM_HEIGHT | null;
  detail: 'beside' | 'below' | null;
  time: 'range' | 'start' | null;
  /** For a status or a face: at the end of the first line if the name has room beside it. */
  corner: 'top' | 'bottom' | null;
};

type Size = { minutes: number; drawnHeight: number; drawnWidth: number; hasNeighbours: boolean };

const nameSizeOf = (height: number) => {
  if (height >= NAME_FROM_HEIGHT.sm) return 'sm';
  if (height >= NAME_FROM_HEIGHT.xs) return 'xs';
  return height >= NAME_FROM_HEIGHT['2xs'] ? '2xs' : null;
};

const detailPlaceOf = (height: number, isWide: boolean) => {
  if (height >= DETAIL_BELOW_FROM_HEIGHT) return 'below';
  return isWide && height >= NAME_FROM_HEIGHT.xs ? 'beside' : null;
};

/** What a block in a day's column shows. */
export const roomOfBlock = ({ minutes, drawnHeight, drawnWidth, hasNeighbours }: Size): BlockRoom => {
  const density = blockDensity(minutes, drawnHeight);
  const isWide = drawnWidth >= WIDE;
  const isHigh = drawnHeight >= TIME_FROM_HEIGHT;
  const hasTopCorner = isWide && showsCornerDecorations(density, drawnHeight);
  const hasBottomCorner = isHigh && drawnWidth >= CORNER_FROM_WIDTH;
  const hasTime = isHigh && density === 'full' && drawnWidth >= TIME_FROM_WIDTH;
  return {
    isBar: density === 'bar',
    name: nameSizeOf(drawnHeight),
    detail: detailPlaceOf(drawnHeight, isWide),
    time: hasTime ? (hasNeighbours || !isWide ? 'start' : 'range') : null,
    corner: hasTopCorner ? 'top' : hasBottomCorner ? 'bottom' : null,
  };
};
