/*
 * Uses a visible suffix to show which lines get one.
 */
import { expect, it } from 'vitest';
import { withLineEndSuffix } from './withLineEndSuffix';

it.each([
  ['مرحبًا  \n\nشكرًا', 'مرحبًا|\n\nشكرًا|'],
  ['```js \ncode  \n```', '```js \ncode|\n```'],
  [' ~~~\n| a | b | \n|---|---|', ' ~~~\n| a | b | \n|---|---|'],
  ['عنوان\n===\n---\n* * *\n- بند', 'عنوان|\n===\n---\n* * *\n- بند|'],
  ['  \t\n', '  \t\n'],
])('adds a suffix to the lines of text in %j', (text, expected) => {
  expect(withLineEndSuffix(text, '|')).toBe(expected);
  // An empty suffix keeps even the spaces at line ends, which '|' replaces.
  expect(withLineEndSuffix(text, '')).toBe(text);
});
