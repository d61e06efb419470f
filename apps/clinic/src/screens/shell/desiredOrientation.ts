import type { Orientation } from '#/device/orientation';

const ROOM_BOTH_WAYS = 600;

/** Portrait on phones, whose lists have no room in landscape; any orientation on tablets and opened folding phones. */
export const desiredOrientation = (width: number, height: number): Orientation =>
  Math.min(width, height) >= ROOM_BOTH_WAYS ? 'any' : 'portrait';
