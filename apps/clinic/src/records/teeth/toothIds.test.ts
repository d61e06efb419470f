/*
 * Checks the tooth numbers in the three systems and the sorting of teeth by dentition and jaw. The
 * table takes both ends of each quadrant, where a wrong direction of counting would show.
 */
import { expect, it } from 'vitest';
import {
  isInDentition,
  isUpperToothId,
  lowerToothIds,
  permanentToothIds,
  primaryToothIds,
  type ToothId,
  toothNumberBySystem,
  upperToothIds,
} from './toothIds';

// The universal number of `Tooth38` is 2 * 8 + (8 + 1 - 8) = 17, counting towards the midline;
// that of `Tooth85` is 3 * 5 + 5 = 20, written as the letter T.
it.each<[ToothId, string, string, string]>([
  ['Tooth18', '18', '1', '┘8'],
  ['Tooth11', '11', '8', '┘1'],
  ['Tooth21', '21', '9', '└1'],
  ['Tooth28', '28', '16', '└8'],
  ['Tooth38', '38', '17', '┌8'],
  ['Tooth31', '31', '24', '┌1'],
  ['Tooth41', '41', '25', '┐1'],
  ['Tooth48', '48', '32', '┐8'],
  ['Tooth55', '55', 'A', '┘E'],
  ['Tooth51', '51', 'E', '┘A'],
  ['Tooth61', '61', 'F', '└A'],
  ['Tooth65', '65', 'J', '└E'],
  ['Tooth75', '75', 'K', '┌E'],
  ['Tooth71', '71', 'O', '┌A'],
  ['Tooth81', '81', 'P', '┐A'],
  ['Tooth85', '85', 'T', '┐E'],
])('writes %s as %s, %s and %s', (tooth, fdi, universal, palmer) => {
  expect([
    toothNumberBySystem.iso_3950[tooth],
    toothNumberBySystem.uns[tooth],
    toothNumberBySystem.palmer[tooth],
  ]).toEqual([fdi, universal, palmer]);
});

it('gives each tooth its own number in each system', () => {
  // A set drops duplicates, so two teeth with the same number would leave fewer than 52.
  for (const numbers of Object.values(toothNumberBySystem)) expect(new Set(Object.values(numbers)).size).toBe(52);
});

it('sorts teeth by dentition and jaw', () => {
  expect([permanentToothIds, primaryToothIds, upperToothIds, lowerToothIds].map((teeth) => teeth.length)).toEqual([
    32, 20, 26, 26,
  ]);
  expect([isUpperToothId('Tooth61'), isUpperToothId('Tooth71')]).toEqual([true, false]);
  expect(isInDentition('Tooth55', 'primary')).toBe(true);
  expect(isInDentition('Tooth55', 'permanent')).toBe(false);
  expect(isInDentition('Tooth48', 'primary')).toBe(false);
  expect(isInDentition('Tooth48', 'both')).toBe(true);
});
