/*
 * The cases lie at both ends of each Arabic plural form. Angle brackets prove that the given
 * formatter wrote the number; 1 and 2 are told by words alone.
 */
import { expect, it } from 'vitest';
import { formatSelectedPatientsLabel } from './formatSelectedPatientsLabel';

it.each([
  [-1, 'كل المرضى'],
  [0, 'كل المرضى'],
  [1, 'مريض واحد محدد'],
  [2, 'مريضان محددان'],
  [3, '<3> مرضى محددون'],
  [10, '<10> مرضى محددون'],
  [11, '<11> مريضًا محددًا'],
  [99, '<99> مريضًا محددًا'],
  [100, '<100> مريض محدد'],
  [102, '<102> مريض محدد'],
  [103, '<103> مرضى محددون'],
])('labels %i selected patients "%s"', (count, label) => {
  expect(formatSelectedPatientsLabel(count, (number) => `<${number}>`)).toBe(label);
});
