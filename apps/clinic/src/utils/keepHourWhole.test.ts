/*
 * Only a space between a digit and a lone "ص" or "م" changes; in "٣ مواعيد" the letter begins a
 * word.
 */
import { expect, it } from 'vitest';
import { keepHourWhole } from './keepHourWhole';

it.each([
  ['أمس، ٤:٣٠ م', 'أمس، ٤:٣٠\u00a0م'],
  ['10:05 ص ← 11:00 ص', '10:05\u00a0ص ← 11:00\u00a0ص'],
  ['٣ مواعيد', '٣ مواعيد'],
])('keeps the hours of "%s" on their lines', (text, whole) => {
  expect(keepHourWhole(text)).toBe(whole);
});
