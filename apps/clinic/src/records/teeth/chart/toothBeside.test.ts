/*
 * Checks the keyboard moves on a chart that draws both dentitions: first single moves, then a walk
 * by arrow keys alone.
 */
import { expect, it } from 'vitest';
import { permanentToothIds, primaryToothIds, type ToothId } from '../toothIds';
import { toothBeside } from './toothBeside';

const all = [...permanentToothIds, ...primaryToothIds];
const KEYS = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'];

// Up and down keep the distance from the midline: below `Tooth25` comes `Tooth65`, the fifth place
// too. The primary arches have no eighth place, so `Tooth18` goes straight to `Tooth48`.
it.each([
  ['Tooth18', 'ArrowRight', 'Tooth17'],
  ['Tooth11', 'ArrowRight', 'Tooth21'],
  ['Tooth11', 'ArrowLeft', 'Tooth12'],
  ['Tooth31', 'ArrowLeft', 'Tooth41'],
  ['Tooth18', 'ArrowDown', 'Tooth48'],
  ['Tooth25', 'ArrowDown', 'Tooth65'],
  ['Tooth65', 'ArrowDown', 'Tooth75'],
  ['Tooth36', 'ArrowUp', 'Tooth26'],
  ['Tooth44', 'Home', 'Tooth48'],
  ['Tooth63', 'End', 'Tooth65'],
  ['Tooth18', 'ArrowLeft', undefined],
  ['Tooth41', 'ArrowDown', undefined],
  ['Tooth17', 'Enter', undefined],
] as const)('moves from %s by %s to %s', (from, key, to) => {
  expect(toothBeside(from, key, all)).toBe(to);
});

it('reaches every tooth', () => {
  // At the chart's edge the tooth itself is added again, which leaves the set unchanged and lets
  // the loop end.
  const reached = new Set<ToothId>(['Tooth18']);
  // A loop over a set also visits the values that are added meanwhile.
  for (const tooth of reached) for (const key of KEYS) reached.add(toothBeside(tooth, key, all) ?? tooth);
  expect(reached.size).toBe(all.length);
});
