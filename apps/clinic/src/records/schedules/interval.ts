/** A span of moments in epoch milliseconds; `end` no longer belongs to it. */
export type Interval = { start: number; end: number };
