/*
 * Checks which fields a typed text fills, leaving out the empty ones.
 */
import { expect, it } from 'vitest';
import { patientFromSearch } from './patientFromSearch';

it.each([
  ['', {}],
  [' هدى  الأحمد الحلبي ', { first_name: 'هدى', last_name: 'الأحمد الحلبي' }],
  ['٥٧', { org_local_id: '57' }],
  ['0123', { org_local_id: '0123' }],
  ['A-1047', { org_local_id: 'A-1047' }],
  ['0944', { phone_numbers: ['0944'] }],
  ['+963 944 123 456', { phone_numbers: ['+963 944 123 456'] }],
  ['هدى ٠٩٤٤١٢٣٤٥٦', { first_name: 'هدى', phone_numbers: ['0944123456'] }],
  ['هدى 2', { first_name: 'هدى', last_name: '2' }],
])('takes %j for %j', (typed, expected) => {
  // Null and undefined values are dropped before comparing: the empty text yields null names and
  // no phone numbers, hence {}.
  const known = Object.entries(patientFromSearch(typed)).filter(([, value]) => value);
  expect(Object.fromEntries(known)).toEqual(expected);
});
