/*
 * Checks the three steps that lead to a number of columns: the most a width allows, the user's
 * choice resolved against that, and the exception for small touch devices.
 */
import { expect, it } from 'vitest';
import { type ColumnChoice, columnCapacity, deviceColumnDefault, resolveColumnPreference } from './columnChoices';

// A column needs 96 points: 1000 / 96 gives 10, while 500 / 96 gives 5 and is raised to the
// default of 7.
it.each([
  [undefined, 7, 14],
  [500, 7, 7],
  [1000, 3, 10],
  [2000, 7, 14],
  [50, 1, 1],
])('offers in a width of %s, where %d columns are the default, up to %d', (width, autoCount, capacity) => {
  expect(columnCapacity(width, autoCount)).toBe(capacity);
});

// The capacity is 10 throughout, which cuts 12 down. Only choices for wider windows are inherited,
// the nearest first, and `NaN` is passed over.
it.each<[{ [autoCount: string]: ColumnChoice }, number, object]>([
  [{}, 5, { isAuto: true, effective: 5, source: 'default' }],
  [{ 7: 4 }, 5, { isAuto: false, effective: 4, source: 'inherited' }],
  [{ 7: 4 }, 3, { isAuto: false, effective: 3, source: 'inherited' }],
  [{ 7: 'auto', 5: 2 }, 3, { isAuto: false, effective: 2, source: 'inherited' }],
  [{ 5: 12 }, 5, { isAuto: false, effective: 10, source: 'own' }],
  [{ 5: 'auto', 7: 4 }, 5, { isAuto: true, effective: 5, source: 'own' }],
  [{ 3: 2 }, 5, { isAuto: true, effective: 5, source: 'default' }],
  [{ 5: Number.NaN, 7: Number.NaN, 14: 2 }, 5, { isAuto: false, effective: 2, source: 'inherited' }],
])('resolves the choices %j, where %d columns are the default', (byAutoCount, autoCount, resolved) => {
  expect(resolveColumnPreference({ byAutoCount }, autoCount, 10)).toEqual(resolved);
});

// The short side, 600, is small enough in each row, so the other conditions decide.
it.each([
  ['a small tablet', true, true, 5, 4],
  ['a small window with a mouse', true, false, 5, 5],
  ['a small tablet with a choice', false, true, 5, 5],
  ['a small tablet, where seven are the default', true, true, 7, 7],
])('chooses the number of columns on %s', (_name, isAuto, isTouch, effective, shown) => {
  expect(deviceColumnDefault({ isAuto, effective }, { isTouch, windowWidth: 600, windowHeight: 960 })).toBe(shown);
});
