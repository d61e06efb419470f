import type { Square } from '#/device/images';

type Size = { width: number; height: number };

/** The square within the picture whose centre is nearest to the wanted one. */
export const squareAround = (centre: { x: number; y: number }, side: number, picture: Size): Square => ({
  left: Math.min(Math.max(0, centre.x - side / 2), picture.width - side),
  top: Math.min(Math.max(0, centre.y - side / 2), picture.height - side),
  side,
});
