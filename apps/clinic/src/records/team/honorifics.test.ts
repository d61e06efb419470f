/*
 * Checks how stored titles and genders become honorifics, and how these are written before a name.
 */
import { expect, it } from 'vitest';
import { addressAs, honorificFrom, honorificsForRole, referTo, titleForGender } from './honorifics';

// "dr" without a gender becomes the masculine form, whereas an unknown or missing title gives null
// whatever the gender is.
it.each([
  ['dr', 'f', 'dr_f'],
  ['dr', 'female', 'dr_f'],
  ['dr', null, 'dr_m'],
  ['mrs', 'male', 'mrs'],
  ['prof', 'female', null],
  [null, 'female', null],
])('reads the stored title %s of somebody %s as %s', (title, gender, expected) => {
  expect(honorificFrom(title, gender)).toBe(expected);
});

it.each([
  ['mr', 'female', 'mrs'],
  ['miss', 'male', 'mr'],
  ['miss', 'female', 'miss'],
  ['dr', 'male', 'dr'],
  ['mr', null, 'mr'],
] as const)('gives %s who is now %s the title %s', (title, gender, expected) => {
  expect(titleForGender(title, gender)).toBe(expected);
});

// An empty key counts as no title, just like null, so the name comes back without a leading space.
it('writes titles differently in texts about a person and to them, and none without a title', () => {
  expect(referTo('هالة', 'dr_f')).toBe('الدكتورة هالة');
  expect(addressAs('هالة', 'dr_f')).toBe('دكتورة هالة');
  expect([referTo('هالة', null), addressAs('هالة', '')]).toEqual(['هالة', 'هالة']);
});

// Only doctors and assistants have a narrower choice; other roles get the full list.
it('offers a manager’s invitation every title', () => {
  expect(honorificsForRole('admin')).toHaveLength(5);
});
