/*
 * Checks that teeth are read from an address and written to it as two digits, singly and in a
 * comma-separated list.
 */
import { expect, it } from 'vitest';
import { parseAsToothId, parseAsToothIdArray } from './parseAsToothId';

it.each([
  ['11', 'Tooth11'],
  ['19', null],
  ['Tooth11', null],
])('reads the tooth "%s" as %s', (text, tooth) => expect(parseAsToothId.parse(text)).toBe(tooth));

it('ignores entries of a list that are no teeth', () => {
  const teeth = parseAsToothIdArray.parse('11,19,21') ?? [];
  expect(teeth).toEqual(['Tooth11', 'Tooth21']);
  expect(parseAsToothIdArray.serialize(teeth)).toBe('11,21');
});
