/** The handles of a finger are large; a mouse drags the edges and the block itself, so its handles are only a hint. */
export type HandleVariant = 'touch' | 'desktop';

/** What a handle moves: one edge of a block, or all of it. */
export type BlockHandle = 'start' | 'move' | 'end';

type Size = { width: number; height: number };
/** In points from the block's start edge and its top. */
type Point = { x: number; y: number };

/** In points: the diameters of the discs, and the side of the square around each centre that counts as a hit. */
export const HANDLE_SIZES = {
  touch: { corner: 28, center: 28, hit: 44 },
  desktop: { corner: 10, center: 20, hit: 20 },
} as const;

/** The gap between two discs. */
const CENTER_INDICATOR_GAP = 4;
/** The distance at which a disc in a corner and one in the middle don't touch. */
const apartOf = ({ corner, center }: { corner: number; center: number }) =>
  (corner + center) / 2 + CENTER_INDICATOR_GAP;
/** The height of the strip along an edge by which a mouse resizes the block. */
const EDGE_HEIGHT = 6;

/**
 * The centres of a block's handles: its first corner, its middle, its last corner. They stay within the block's width,
 * since the next day begins there. On a block that is too narrow for three in a row they stand above each other.
 */
export const handlePlaces = ({ width, height }: Size, variant: HandleVariant): Record<BlockHandle, Point> => {
  const { corner } = HANDLE_SIZES[variant];
  const apart = apartOf(HANDLE_SIZES[variant]);
  const middle = { x: width / 2, y: height / 2 };
  const inset = Math.min(corner / 2, middle.x);
  const away = Math.max(middle.y, middle.x - inset >= apart ? 0 : apart);
  return {
    start: { x: inset, y: middle.y - away },
    move: middle,
    end: { x: width - inset, y: middle.y + away },
  };
};

/**
 * The centres of the action buttons, in a row with the handle in the middle: the first after it, the second before it,
 * and so on. For a finger, those that would touch the handles in the corners are left out, except the first: it is a
 * finger's only way to the actions that a mouse finds in the context menu.
 */
export const actionPlaces = (size: Size, variant: HandleVariant, count: number): Point[] => {
  const { width, height } = size;
  const { corner, center } = HANDLE_SIZES[variant];
  const step = center + CENTER_INDICATOR_GAP;
  const isNearCorners = variant === 'touch' && height / 2 < apartOf(HANDLE_SIZES.touch);
  const room = width / 2 - (isNearCorners ? corner : 0);
  const row = Array.from({ length: count }, (_, index) => (Math.floor(index / 2) + 1) * (index % 2 ? -step : step))
    .filter((offset) => Math.abs(offset) + step / 2 <= room)
    .map((offset) => ({ x: width / 2 + offset, y: height / 2 }));
  if (row.length > 0 || count === 0 || variant === 'desktop') return row;
  const { start, end } = handlePlaces(size, variant);
  // The upper corner without a handle, or above the handle where both would overlap.
  return [{ x: end.x, y: end.x - start.x >= step ? start.y : start.y - step }];
};

/** How far handles reach beyond the sides of a block that is narrower than a finger. */
export const reachBeside = (width: number, variant: HandleVariant) =>
  variant === 'touch' ? Math.max(0, (HANDLE_SIZES.touch.hit - width) / 2) : 0;

const HANDLES = ['start', 'end', 'move'] as const;

/** The handle under a finger or mouse; null for the rest of the block. */
export const handleAt = (point: Point, size: Size, variant: HandleVariant): BlockHandle | null => {
  const beside = reachBeside(size.width, variant);
  if (point.x < -beside || point.x > size.width + beside) return null;
  const edge = Math.min(EDGE_HEIGHT, size.height / 4);
  if (variant === 'desktop' && point.y >= 0 && point.y <= size.height) {
    if (point.y < edge) return 'start';
    if (point.y > size.height - edge) return 'end';
  }
  const places = handlePlaces(size, variant);
  const distance = (handle: BlockHandle) =>
    Math.max(Math.abs(places[handle].x - point.x), Math.abs(places[handle].y - point.y));
  // Where targets overlap, the nearer one is meant.
  const nearest = HANDLES.reduce((best, next) => (distance(next) < distance(best) ? next : best));
  return distance(nearest) <= HANDLE_SIZES[variant].hit / 2 ? nearest : null;
};
