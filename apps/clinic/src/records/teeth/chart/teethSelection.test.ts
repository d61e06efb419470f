import { expect, it } from 'vitest';
import { primaryToothIds, type ToothId } from '../toothIds';
import { fitTeeth } from './teethSelection';

const teeth = (...numbers: number[]) => numbers.map((number) => `Tooth${number}` as ToothId);
const allPrimary = 'كل الأسنان المؤقّتة';

it.each([
  ['all that find room, in their order', teeth(15, 14, 13, 12, 11), [], teeth(11, 12, 13, 14, 15), 0],
  ['how many more there are', teeth(11, 12, 13, 14, 15, 16, 17), [], teeth(11, 12, 13, 14), 3],
  ['a whole set by name', primaryToothIds, [allPrimary], [], 0],
  ['one tooth beside a whole set', [...primaryToothIds, ...teeth(36)], [allPrimary], teeth(36), 0],
  ['how many there are beside a whole set', [...primaryToothIds, ...teeth(36, 37)], [allPrimary], [], 2],
])('shows %s', (_, chosen, labels, shown, hiddenCount) => {
  expect(fitTeeth(chosen)).toEqual({ labels, shown, hiddenCount });
});
