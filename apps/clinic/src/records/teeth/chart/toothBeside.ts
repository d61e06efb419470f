import type { ToothId } from '../toothIds';
import { crowns, type Point } from './toothAt';

const directions: Record<string, Point> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

const middleOf = (toothId: ToothId): Point => {
  const corners = crowns[toothId];
  const mean = (axis: 0 | 1) => corners.reduce((sum, corner) => sum + corner[axis], 0) / corners.length;
  return [mean(0), mean(1)];
};

/** Where an arrow key leads from a tooth; undefined for other keys, and where the chart ends. */
export const toothBeside = (toothId: ToothId, key: string, drawn: readonly ToothId[]): ToothId | undefined => {
  const direction = directions[key];
  if (!direction) return undefined;
  const [x, y] = middleOf(toothId);
  let nearest: ToothId | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const other of drawn) {
    const [otherX, otherY] = middleOf(other);
    const [width, height] = [otherX - x, otherY - y];
    const along = width * direction[0] + height * direction[1];
    const across = Math.abs(width * direction[1]) + Math.abs(height * direction[0]);
    const distance = along + 2 * across;
    if (along > across / 2 && distance < least) [nearest, least] = [other, distance];
  }
  return nearest;
};
