import { keepNumbersInOrder } from '@quorvelane/domain/arabic';

const TYPED_NUMBER = /(\u2066\u202d[^\u2069]*\u2069)/;

/**
 * Keeps typed phone numbers and dates in order and on one line. One without room before the "…" is left out as a whole:
 * people would dial a part of it.
 */
export const keepNumbersWhole = (text: string) => {
  const parts = keepNumbersInOrder(text).split(TYPED_NUMBER);
  if (parts.length === 1) return text;
  return parts.map((part, index) =>
    index % 2 === 1 ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text have no other name
      <span key={index} className="inline-block [text-decoration:inherit]">
        {part}
      </span>
    ) : (
      part
    ),
  );
};
