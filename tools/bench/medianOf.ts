/**
 * Sorts a copy and takes the middle value, the upper of the two for an even count, and gives NaN
 * for an empty list.
 */
export const medianOf = (times: readonly number[]): number =>
  times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN;
