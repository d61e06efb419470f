/*
 * Checks that countries, methods and method numbers lead to one another.
 */
import { expect, it } from 'vitest';
import { appNumberForMethod, isMethodId, METHOD_IDS, methodForAppNumber, methodForCountry } from './core.ts';

it.each([
  ['SY', 'egyptian'],
  ['SA', 'ummAlQura'],
  ['AE', 'dubai'],
  ['DE', 'muslimWorldLeague'],
])('follows in %s the method %s', (country, method) => {
  expect(methodForCountry(country)).toBe(method);
});

it('finds every method again by its number', () => {
  for (const method of METHOD_IDS) {
    const number = appNumberForMethod(method);
    if (method === 'timetable') expect(number).toBeUndefined();
    else expect(methodForAppNumber(number ?? 0)).toBe(method);
  }
  // Inherited property names and method numbers are no ids.
  expect([isMethodId('egyptian'), isMethodId('toString'), isMethodId(5)]).toEqual([true, false, false]);
});
