import type { GridPointer } from '../calendarState';

/** A finger that rests so long means what lies under it. */
export const HOLD_MS = 350;
/** A press that travelled further is none; in points. */
export const PRESS_DISTANCE = 10;
/** A hand on a mouse is never quite still, and a thumb rolls where it presses. */
export const dragDistance = (pointer: GridPointer) => (pointer === 'mouse' ? 3 : PRESS_DISTANCE);
