/*
 * Searches one contact by terms that are mostly spelt otherwise than its details.
 */
import { expect, it } from 'vitest';
import { matchesSearch } from './matchesSearch';

const contact = {
  id: 'samer',
  data: {
    firstName: 'سامر',
    lastName: 'أبو علي',
    tel: ['+963933111222', '011 22 33'],
    email: ['Samer@Mail.test'],
    adr: ['شارع الحمرا\nدمشق'],
    orgLocalId: 'A-104',
  },
};

// The Arabic digits fold to 933111, which stands within 963933111222. "0933 112" becomes 933112,
// which doesn't. "00" loses its zeros and leaves nothing to look for.
it.each([
  ['', true],
  ['  ', true],
  ['سامر', true],
  ['ابو على', true],
  ['سامر أبو', true],
  ['samer@mail', true],
  ['دمشق', true],
  ['a-١٠٤', true],
  ['٩٣٣١١١', true],
  ['0933 111', true],
  ['01122', true],
  ['0933 112', false],
  ['هدى', false],
  ['00', false],
])('"%s" finds the contact: %s', (term, isFound) => {
  expect(matchesSearch(contact, term)).toBe(isFound);
});

it('finds a contact without details only by an empty search', () => {
  expect(matchesSearch({ id: 'empty', data: {} }, '')).toBe(true);
  expect(matchesSearch({ id: 'empty', data: {} }, '7')).toBe(false);
});
