import { generateNKeysBetween } from 'fractional-indexing';

type Bound = string | null | undefined;

/** Sort keys between two others, in ascending order (fractional indexing). A missing bound is no bound. */
export const keysBetween = (lower: Bound, upper: Bound, count: number): string[] => {
  // Two devices may have given the same place to two rows: there is no room between equal keys.
  const isOpen = !lower || !upper || lower < upper;
  return generateNKeysBetween(lower || null, (isOpen && upper) || null, count);
};

/**
 * A sort key between two others, for lists that people order by hand: a row can be moved without renumbering the rest.
 */
export const keyBetween = (lower: Bound, upper: Bound): string => keysBetween(lower, upper, 1)[0] as string;
export const keyForFirstItem = () => keyBetween(null, null);
export const keyAfter = (key: Bound) => keyBetween(key, null);
export const keyBefore = (key: Bound) => keyBetween(null, key);
