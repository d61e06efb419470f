import { generateNKeysBetween } from 'fractional-indexing';

type Bound = string | null | undefined;

/** Keys in ascending order between two others; a bound that is absent does not bound. */
export const keysBetween = (lower: Bound, upper: Bound, count: number): string[] => {
  // Two devices may have given the same place to two rows: there is no room between equal keys.
  const isOpen = !lower || !upper || lower < upper;
  return generateNKeysBetween(lower || null, (isOpen && upper) || null, count);
};

/** A place in a list that people order by hand, as text that the database sorts by. */
export const keyBetween = (lower: Bound, upper: Bound): string => keysBetween(lower, upper, 1)[0] as string;
export const keyForFirstItem = () => keyBetween(null, null);
export const keyAfter = (key: Bound) => keyBetween(key, null);
export const keyBefore = (key: Bound) => keyBetween(null, key);
