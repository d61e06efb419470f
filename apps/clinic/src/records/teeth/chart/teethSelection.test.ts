/*
 * Checks how a selection of teeth is cut down to one line of a field: complete sets become names,
 * and the other teeth take the places left.
 */
import { expect, it } from 'vitest';
import { primaryToothIds, type ToothId } from '../toothIds';
import { fitTeeth } from './teethSelection';

const teeth = (...numbers: number[]) => numbers.map((number) => `Tooth${number}` as ToothId);
const allPrimary = 'كل الأسنان المؤقّتة';

// Without a name there are five places, and a count takes one: seven teeth show four and hide 3.
it.each([
  ['all that fit, in their order', teeth(15, 14, 13, 12, 11), [], teeth(11, 12, 13, 14, 15), 0],
  ['the number of further teeth', teeth(11, 12, 13, 14, 15, 16, 17), [], teeth(11, 12, 13, 14), 3],
  ['a complete set by name', primaryToothIds, [allPrimary], [], 0],
  ['one tooth beside a complete set', [...primaryToothIds, ...teeth(36)], [allPrimary], teeth(36), 0],
  ['the number of teeth beside a complete set', [...primaryToothIds, ...teeth(36, 37)], [allPrimary], [], 2],
])('shows %s', (_, chosen, labels, shown, hiddenCount) => {
  expect(fitTeeth(chosen)).toEqual({ labels, shown, hiddenCount });
});
