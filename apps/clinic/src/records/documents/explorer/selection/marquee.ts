/** In the coordinates of the scrolled content. */
export type Box = { left: number; top: number; right: number; bottom: number };
type HitCandidate = { id: string; rect: Box };

/** The box between two of its corners, in whatever direction it was drawn. */
export const boxFromPoints = (x1: number, y1: number, x2: number, y2: number): Box => ({
  left: Math.min(x1, x2),
  top: Math.min(y1, y2),
  right: Math.max(x1, x2),
  bottom: Math.max(y1, y2),
});

/** Boxes that only touch do not intersect. */
export const rectsIntersect = (one: Box, other: Box) =>
  one.left < other.right && one.right > other.left && one.top < other.bottom && one.bottom > other.top;

export const collectHits = (box: Box, candidates: readonly HitCandidate[]): string[] =>
  candidates.flatMap(({ id, rect }) => (rectsIntersect(box, rect) ? id : []));
