import { timingSafeEqual } from 'node:crypto';

/** Compares secrets of a known length: how long it takes says nothing of where they differ. */
export const sameText = (one: string, other: string): boolean => {
  const [a, b] = [Buffer.from(one), Buffer.from(other)];
  return a.length === b.length && timingSafeEqual(a, b);
};
