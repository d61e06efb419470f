/*
 * Writes each diff as marked text, so that a case shows the order and the joining of its parts.
 */
import { expect, it } from 'vitest';
import { wordDiff } from './wordDiff';

/** Removed words in brackets, added ones in braces. */
const mark = (before: string, after: string) =>
  wordDiff(before, after).map(({ value, added, removed }) => (added ? `{${value}}` : removed ? `[${value}]` : value));

// On a tie the removal comes first, and neighbouring parts of one kind are joined: `b a` to `a b`
// gives `[b ]`, `a`, `{ b}`.
it.each([
  ['', '', []],
  ['', 'جديد تمامًا', ['{جديد تمامًا}']],
  ['قديم', '', ['[قديم]']],
  ['ثلاث مراحل', 'ثلاث مراحل', ['ثلاث مراحل']],
  ['خلال ستة', 'خلال أربعة', ['خلال ', '[ستة]', '{أربعة}']],
  ['a b c', 'a c', ['a ', '[b ]', 'c']],
  ['a  b', 'a b', ['a', '[  ]', '{ }', 'b']],
  ['b a', 'a b', ['[b ]', 'a', '{ b}']],
])('"%s" becomes "%s"', (before, after, parts) => {
  expect(mark(before, after)).toEqual(parts);
});

it('compares texts of up to 1500 words and spaces, and shows longer ones as replaced', () => {
  const words = (count: number) => Array.from({ length: count }, (_, at) => `w${at}`).join(' ');
  // 749 + 751 parts.
  expect(mark(words(375), `${words(375)} end`)).toEqual([words(375), '{ end}']);
  // 750 + 751 parts are one too many.
  expect(mark(`${words(375)} `, `${words(375)} end`)).toEqual([`[${words(375)} ]`, `{${words(375)} end}`]);
  // An empty old text adds no part.
  expect(mark('', words(800))).toEqual([`{${words(800)}}`]);
});
