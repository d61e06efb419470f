import type { Square } from '#/device/images';

type Size = { width: number; height: number };

/** The square whose centre is as near to the wanted one as the picture's edges let it be. */
export const squareAround = (centre: { x: number; y: number }, side: number, picture: Size): Square => ({
  left: Math.min(Math.max(0, centre.x - side / 2), picture.width - side),
  top: Math.min(Math.max(0, centre.y - side / 2), picture.height - side),
  side,
});
