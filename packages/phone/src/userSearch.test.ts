/*
 * Checks how a typed term is sorted into address, number or name, and what is then searched for.
 */
import { expect, it } from 'vitest';
import { classifyUserSearchTerm, toSearchTerm } from './userSearch.ts';

// The pattern for numbers knows Western digits only, so Arabic ones count as a name until
// `toSearchTerm` has converted them.
it.each([
  ['  ', { kind: 'unusable' }],
  [' Hala@Example.com ', { kind: 'email', email: 'hala@example.com' }],
  ['0944 123-456', { kind: 'phone', digits: '963944123456' }],
  ['+963 (944) 123456', { kind: 'phone', digits: '963944123456' }],
  ['٠٩٤٤١٢٣٤٥٦', { kind: 'name', text: '٠٩٤٤١٢٣٤٥٦' }],
  ['12', { kind: 'name', text: '12' }],
  ['+()', { kind: 'name', text: '+()' }],
  ['هالة 2', { kind: 'name', text: 'هالة 2' }],
  ['hala@', { kind: 'name', text: 'hala@' }],
])('takes %j for %j', (term, found) => expect(classifyUserSearchTerm(term)).toEqual(found));

// A name keeps the digits it was typed with.
it.each([
  ['\u200e٠٩٤٤ ١٢٣ ٤٥٦\u200e', '0944 123 456'],
  ['\u2066+963944123456\u2069', '+963944123456'],
  [' عيادة ٢ ', 'عيادة ٢'],
])('searches %j as %j', (typed, term) => expect(toSearchTerm(typed)).toBe(term));
