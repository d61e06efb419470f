/** A press takes this long at most. What is being pressed must not move away because a field was left for it. */
export const PRESS_MS = 400;
