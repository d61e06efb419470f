/*
 * Covers both names, one alone and none; where one is missing, no stray space may stay.
 */
import { expect, it } from 'vitest';
import { getFullName } from './getFullName';

it.each([
  [{ first_name: 'رنا', last_name: 'الخطيب' }, 'رنا الخطيب'],
  [{ first_name: 'رنا', last_name: null }, 'رنا'],
  [{}, ''],
])('%j is called "%s"', (person, name) => {
  expect(getFullName(person)).toBe(name);
});
