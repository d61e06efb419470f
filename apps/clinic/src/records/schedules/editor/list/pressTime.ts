/**
 * The longest time that a press takes. What happens when a field loses the focus waits so long, lest the pressed button
 * move away.
 */
export const PRESS_MS = 400;
