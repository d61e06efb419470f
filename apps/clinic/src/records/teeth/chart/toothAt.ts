import { isPrimaryToothId, type ToothId } from '../toothIds';
import { type ToothShape, toothShapes } from './toothShapes';

export type Point = readonly [x: number, y: number];

/** A press that is farther than this from every tooth is ignored. */
const REACH = 25;
/** Half the width and height of a permanent tooth's number. */
const NUMBER = { width: 6, height: 5 };
const PRIMARY_SCALE = 0.8;

/**
 * The end points of the outline's curves. Between them, the outline differs from a straight line by less than half the
 * gap between teeth.
 */
const toPolygon = (outline: string) =>
  outline.split('C').map((curve): Point => {
    const [x = 0, y = 0] = (curve.match(/[\d.]+/g) ?? []).slice(-2).map(Number);
    return [x, y];
  });

const distanceToLine = ([x, y]: Point, [x1, y1]: Point, [x2, y2]: Point) => {
  const [width, height] = [x2 - x1, y2 - y1];
  const share = ((x - x1) * width + (y - y1) * height) / (width ** 2 + height ** 2 || 1);
  const nearest = Math.max(0, Math.min(1, share));
  return Math.hypot(x - x1 - nearest * width, y - y1 - nearest * height);
};

/** The distance of a point from a polygon; 0 inside it. */
const distanceToPolygon = (point: Point, polygon: readonly Point[]) => {
  const [x, y] = point;
  let isInside = false;
  let distance = Number.POSITIVE_INFINITY;
  let from = polygon.at(-1) as Point;
  for (const to of polygon) {
    const isCrossed = from[1] > y !== to[1] > y;
    if (isCrossed && x < from[0] + ((y - from[1]) / (to[1] - from[1])) * (to[0] - from[0])) isInside = !isInside;
    distance = Math.min(distance, distanceToLine(point, from, to));
    from = to;
  }
  return isInside ? 0 : distance;
};

const isOnNumber = ([x, y]: Point, toothId: ToothId, { numberAt }: ToothShape) => {
  const scale = isPrimaryToothId(toothId) ? PRIMARY_SCALE : 1;
  return Math.abs(x - numberAt[0]) <= NUMBER.width * scale && Math.abs(y - numberAt[1]) <= NUMBER.height * scale;
};

/** The outline of each crown as a polygon. */
export const crowns = Object.fromEntries(
  Object.entries(toothShapes).map(([toothId, { outline }]) => [toothId, toPolygon(outline)]),
) as Record<ToothId, Point[]>;

/**
 * The tooth that a press selects: the one whose crown or number it hits, else the nearest one. Fingers are larger than
 * the gaps, and than some teeth.
 */
export const toothAt = (point: Point, drawn: readonly ToothId[]): ToothId | undefined => {
  let nearest: ToothId | undefined;
  let least = REACH;
  for (const toothId of drawn) {
    if (isOnNumber(point, toothId, toothShapes[toothId])) return toothId;
    const distance = distanceToPolygon(point, crowns[toothId]);
    if (distance < least) [nearest, least] = [toothId, distance];
  }
  return nearest;
};
