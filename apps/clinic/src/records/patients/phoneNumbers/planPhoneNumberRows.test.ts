/*
 * Gives the planner three stored rows and a wanted order, and checks that it changes few rows and
 * that the new keys sort as wanted. Each letter of a wanted string stands for one phone number.
 */
import { expect, it } from 'vitest';
import { planPhoneNumberRows } from './planPhoneNumberRows';

const rows = [
  { id: 'a', value: 'A', order_key: 'a0' },
  { id: 'b', value: 'B', order_key: 'a1' },
  { id: 'c', value: 'C', order_key: 'a2' },
];

it.each([
  ['the same numbers', 'ABC', { deletes: [], updates: [], inserts: [] }],
  ['a new last number', 'ABCD', { deletes: [], updates: [], inserts: ['D'] }],
  ['a new number in between', 'AXBC', { deletes: [], updates: [], inserts: ['X'] }],
  ['a removed number', 'AC', { deletes: ['b'], updates: [], inserts: [] }],
  ['two swapped numbers', 'BAC', { deletes: [], updates: ['b'], inserts: [] }],
  ['the last number moved to the front', 'CAB', { deletes: [], updates: ['c'], inserts: [] }],
  ['no numbers', '', { deletes: ['a', 'b', 'c'], updates: [], inserts: [] }],
])('changes no more rows than needed for %s', (_, wanted, expected) => {
  // For 'BAC', the rows a and c keep a0 and a2, so only b needs a new key, before a0.
  const plan = planPhoneNumberRows(rows, [...wanted], () => 'new');
  expect({
    deletes: plan.deletes,
    updates: plan.updates.map(({ id }) => id),
    inserts: plan.inserts.map(({ value }) => value),
  }).toEqual(expected);
  const keys = plan.next.map(({ order_key }) => order_key);
  expect(plan.next.map(({ value }) => value).join('')).toBe(wanted);
  // The default sort compares code units, as the planner does. The set makes the test fail if two
  // keys are equal.
  expect(keys).toEqual([...new Set(keys)].sort());
});

it('keeps one of two equal numbers', () => {
  // 'Zz' sorts before 'a0', so z is met first and holds the number, and a is the duplicate.
  const twice = [...rows, { id: 'z', value: 'A', order_key: 'Zz' }];
  expect(planPhoneNumberRows(twice, ['A', 'B', 'C'], () => 'new').deletes).toEqual(['a']);
});

it('replaces invalid order keys', () => {
  // B is needed here: only when a key is generated next to '!' does the library throw, and then
  // all rows get new keys.
  const odd = [{ id: 'a', value: 'A', order_key: '!' }];
  const { next, updates } = planPhoneNumberRows(odd, ['A', 'B'], () => 'new');
  expect(updates).toEqual([{ id: 'a', order_key: next[0]?.order_key }]);
  expect((next[0]?.order_key ?? '') < (next[1]?.order_key ?? '')).toBe(true);
});
