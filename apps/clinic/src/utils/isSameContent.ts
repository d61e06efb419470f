/*
 * Compares two values by content: identical ones at once, plain objects and arrays key by key, and
 * other objects by constructor and text.
 */
import { replaceEqualDeep } from '@tanstack/react-query';

/** Deep equality. Dates and times are compared by their text. */
export const isSameContent = (one: unknown, other: unknown): boolean => {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  const plain = [one, other].every(
    (value) => Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype,
  );
  // Two Dates have no keys of their own, so the comparison by keys would call them equal.
  if (!plain) return one.constructor === other.constructor && String(one) === String(other);
  // A quick way for plain data; equal dates nested inside still need the comparison below.
  if (replaceEqualDeep(one, other) === one) return true;
  const [names, otherNames] = [Object.keys(one), Object.keys(other)];
  return (
    Array.isArray(one) === Array.isArray(other) &&
    names.length === otherNames.length &&
    names.every(
      (name) => name in other && isSameContent(one[name as keyof typeof one], other[name as keyof typeof other]),
    )
  );
};
