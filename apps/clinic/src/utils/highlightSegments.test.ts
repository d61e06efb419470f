/*
 * Checks how a text is cut into matching and other pieces, by substring, by ranges or by marks,
 * and how the pieces are then joined or ordered. Most results are compared as one string, with
 * brackets around matches and bars between pieces.
 */
import { expect, it } from 'vitest';
import {
  getHighlightSegments,
  type HighlightRange,
  joinSegments,
  orderSegments,
  parseMarkedText,
} from './highlightSegments';

const show = (segments: { text: string; isMatch: boolean }[]) =>
  segments.map(({ text, isMatch }) => (isMatch ? `[${text}]` : text)).join('|');

// Empty pieces are kept around matches: "abab" begins and ends with one, which shows as a bar with
// nothing beside it.
it.each([
  ['xABy', 'ab', 'x|[AB]|y'],
  ['abab', 'ab', '|[ab]||[ab]|'],
  ['a.b(c', '.', 'a|[.]|b(c'],
  ['abc', '', 'abc'],
])('finds in %s the text "%s"', (string, substring, result) => {
  expect(show(getHighlightSegments({ string, substring }))).toBe(result);
});

it.each<[HighlightRange[], string]>([
  [
    [
      [5, 7],
      [3, 5],
    ],
    'abc|[defg]|h',
  ],
  [
    [
      [-2, 2],
      [1, 99],
    ],
    '[abcdefgh]',
  ],
  [[], 'abcdefgh'],
])('marks the places %j', (ranges, result) => {
  // The ranges win over the substring "a", which would match at the start.
  expect(show(getHighlightSegments({ string: 'abcdefgh', substring: 'a', ranges }))).toBe(result);
});

it('reads marked text, and drops a mark that is never closed', () => {
  expect(show(parseMarkedText('م<حمد> علي<', '<', '>'))).toBe('م|[حمد]| علي');
});

it('keeps letters joined across a border, but not across a space', () => {
  const [first, match, last] = joinSegments(parseMarkedText('م<حمد> علي', '<', '>'));
  expect([first?.text, match?.text, last?.text]).toEqual(['م\u200d', '\u200dحمد', ' علي']);
});

it('keeps a number in order when only a part of it matches', () => {
  const segments = orderSegments(parseMarkedText('هاتف 011-<2233>44، <2026>-12-29', '<', '>'));
  // These two control characters are taken out first, so the expected text names only the isolates
  // around each number.
  expect(show([...segments]).replace(/[\u202c\u202d]/g, '')).toBe(
    'هاتف \u2066011-|[2233]|44\u2069، |[\u20662026]|-12-29\u2069',
  );
});
