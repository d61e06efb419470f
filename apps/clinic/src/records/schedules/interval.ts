/** A span of moments in epoch milliseconds; `end` is exclusive. */
export type Interval = { start: number; end: number };
