/*
 * Checks the words of a number together with the parts from which they are joined.
 */
import { expect, it } from 'vitest';
import { numToWords, numToWordsParts } from './numToWords';

// Zero, negative numbers, 1e15 and text that is no number give nothing, and "12.9" is cut to 12.
// Two hundred is shortened only directly before "ألف" or a scale that begins with "م", so 201,000
// and 200e12 keep its full form.
it.each([
  [0, '', ''],
  [-5, '', ''],
  [1e15, '', ''],
  ['كثير', '', ''],
  ['12.9', 'اثنا عشر', 'ones 12'],
  [19, 'تسعة عشر', 'ones 19'],
  [21, 'واحد وعشرون', 'tens 21'],
  [90, 'تسعون', 'tens 90'],
  [250, 'مئتان وخمسون', 'hundreds 200, tens 50'],
  [1000, 'ألف', 'thousands 1'],
  [1001, 'ألف وواحد', 'thousands 1, ones 1'],
  [2000, 'ألفان', 'thousands 2'],
  [2500, 'ألفان وخمسمائة', 'thousands 2, hundreds 500'],
  [3000, 'ثلاثة آلاف', 'thousands 3'],
  [10_000, 'عشرة آلاف', 'thousands 10'],
  [11_000, 'أحد عشر ألف', 'thousands 11'],
  [100_000, 'مائة ألف', 'thousands 100'],
  [200_000, 'مائتا ألف', 'thousands 200'],
  [201_000, 'مئتان وواحد ألف', 'thousands 201'],
  [3_000_000, 'ثلاثة ملايين', 'millions 3'],
  [
    1_234_567,
    'مليون ومئتان وأربعة وثلاثون ألف وخمسمائة وسبعة وستون',
    'millions 1, thousands 234, hundreds 500, tens 67',
  ],
  [200_200_000_000, 'مائتا مليار ومئتان مليون', 'billions 200, millions 200'],
  [200e12, 'مئتان تريليون', 'trillions 200'],
])('writes %s out', (number, words, parts) => {
  expect(numToWords(number)).toBe(words);
  // What is below a hundred makes one part: "ones" up to 19, "tens" with its unit from 20 on.
  expect(
    numToWordsParts(number)
      .map(({ type, value }) => `${type} ${value}`)
      .join(', '),
  ).toBe(parts);
});
