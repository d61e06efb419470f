/** For a finger they are large and stay; for a mouse they are small. */
export type HandleVariant = 'touch' | 'desktop';

/** What a handle moves: one edge of a block, or all of it. */
export type BlockHandle = 'start' | 'move' | 'end';

type Size = { width: number; height: number };
/** From the start edge of the block, and from its top. */
type Point = { x: number; y: number };

export const CORNER_TOUCH_SIZE = 28;
export const CORNER_DESKTOP_SIZE = 20;
export const TOUCH_HIT_SIZE = 44;

/** How far a corner's disc stands out above or below. With more of it, the first and last hour would hide it. */
const OVERHANG = 8;
/** Between two discs. */
const GAP = 4;
/** Of each edge that a mouse can pull, as wide as the block. */
const EDGE_HEIGHT = 6;

export const handleSize = (variant: HandleVariant) => (variant === 'touch' ? CORNER_TOUCH_SIZE : CORNER_DESKTOP_SIZE);

/**
 * The centres of a block's handles: its first corner, its middle, its last corner. They stay within its width, since
 * beside it is another day. Where it is too narrow for a row of three, they stand above each other.
 */
export const handlePlaces = ({ width, height }: Size, variant: HandleVariant): Record<BlockHandle, Point> => {
  const size = handleSize(variant);
  const middle = { x: width / 2, y: height / 2 };
  const inset = Math.min(size / 2, middle.x);
  const isRow = middle.x - inset >= size + GAP;
  const away = Math.max(middle.y + OVERHANG - size / 2, isRow ? 0 : size + GAP);
  return {
    start: { x: inset, y: middle.y - away },
    move: middle,
    end: { x: width - inset, y: middle.y + away },
  };
};

const HANDLES = ['start', 'end', 'move'] as const;

/** The handle under a finger or mouse; null for the rest of the block. */
export const handleAt = (point: Point, size: Size, variant: HandleVariant): BlockHandle | null => {
  if (point.x < 0 || point.x > size.width) return null;
  const edge = Math.min(EDGE_HEIGHT, size.height / 4);
  if (variant === 'desktop' && point.y >= 0 && point.y <= size.height) {
    if (point.y < edge) return 'start';
    if (point.y > size.height - edge) return 'end';
  }
  const places = handlePlaces(size, variant);
  const reach = (variant === 'touch' ? TOUCH_HIT_SIZE : CORNER_DESKTOP_SIZE) / 2;
  const distance = (handle: BlockHandle) =>
    Math.max(Math.abs(places[handle].x - point.x), Math.abs(places[handle].y - point.y));
  // Where targets overlap, the nearer one is meant.
  const nearest = HANDLES.reduce((best, next) => (distance(next) < distance(best) ? next : best));
  return distance(nearest) <= reach ? nearest : null;
};
