/*
 * Checks the colours derived for labels, the stable colour of a text, and the contrast and
 * hexadecimal reading beneath them. The expected colours are exact, so changed contrasts or
 * saturation limits show up here.
 */
import { expect, it } from 'vitest';
import { contrastRatio, hexToRgb, PAGE_BACKGROUNDS } from './colorMaths';
import { generateStableHexColor, getAccessibleLabelColors } from './labelColorUtils';

it.each([
  [undefined, 'light', { text: 'rgb(72, 77, 86)', background: 'rgb(247, 247, 248)', border: 'rgb(141, 147, 160)' }],
  ['nonsense', 'dark', { text: 'rgb(210, 212, 217)', background: 'rgb(48, 51, 58)', border: 'rgb(102, 109, 123)' }],
  ['#ff0000', 'light', { text: 'rgb(150, 27, 27)', border: 'rgb(211, 122, 122)' }],
] as const)('draws %j in the %s theme', (color, scheme, expected) => {
  expect(getAccessibleLabelColors(color, scheme)).toMatchObject(expected);
  // Compares identity: the second call must return the cached object.
  expect(getAccessibleLabelColors(color, scheme)).toBe(getAccessibleLabelColors(color, scheme));
});

it('gives a text the same colour everywhere', () => {
  // The empty text keeps the hash 0, so its hue is 0, a red. "abc" hashes to 96354, whose
  // remainder by 360 is the hue 234, a blue.
  expect(['', 'abc'].map(generateStableHexColor)).toEqual(['#bd2828', '#2837bd']);
});

it('measures the contrast of two colours', () => {
  const [white, black] = [PAGE_BACKGROUNDS.light, { red: 0, green: 0, blue: 0 }];
  expect(contrastRatio(black, white)).toBeCloseTo(21);
});

it('reads colours of six hexadecimal digits only', () => {
  expect(['abcdef', '#ABCDEF', '#abc', '##abcdef'].map(hexToRgb).map(Boolean)).toEqual([true, true, false, false]);
});
