import type { Orientation } from '#/device/orientation';

const ROOM_BOTH_WAYS = 600;

/** A phone's list is useless on its side; tablets and opened folding phones have room for it. */
export const desiredOrientation = (width: number, height: number): Orientation =>
  Math.min(width, height) >= ROOM_BOTH_WAYS ? 'any' : 'portrait';
