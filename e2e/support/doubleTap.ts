/** A new step takes no press in its first half second: it could be the second tap of a double tap. */
export const DOUBLE_TAP_MS = 600;
