import type { GridPointer } from '../calendarState';

/** After this time a resting finger is a long press. */
export const HOLD_MS = 350;
/** A press that moves further is none; in points. */
export const PRESS_DISTANCE = 10;
/** The distance after which a drag begins: a mouse is never quite still, and a thumb rolls where it presses. */
export const dragDistance = (pointer: GridPointer) => (pointer === 'mouse' ? 3 : PRESS_DISTANCE);
