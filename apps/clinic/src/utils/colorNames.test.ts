/*
 * Checks the names on both sides of the limits for shade and paleness, and that malformed or
 * absent colours get the name for no colour.
 */
import { expect, it } from 'vitest';
import { getColorName, PRESET_COLORS } from './colorNames';

it.each([
  ['#000000', 'أسود'],
  ['#ffffff', 'أبيض'],
  ['#808080', 'رمادي'],
  ['#1a1a1a', 'رمادي داكن جدًا'],
  ['#b3b3b3', 'رمادي فاتح'],
  ['FF0000', 'أحمر'],
  ['#800000', 'أحمر داكن'],
  ['#ffcccc', 'أحمر فاتح جدًا'],
  ['#8c7373', 'أحمر باهت'],
  ['#78716c', 'برتقالي باهت'],
  ['#fff', 'بدون لون'],
  ['#zzzzzz', 'بدون لون'],
  [null, 'بدون لون'],
])('calls %s %s', (color, name) => {
  expect(getColorName(color)).toBe(name);
});

it('has a name for every colour that it offers', () => {
  // Names may repeat: neighbouring presets can fall within the same range of hue.
  expect(PRESET_COLORS.map(getColorName).join('، ')).toBe(
    'أحمر، برتقالي، برتقالي، أصفر، أخضر ليموني، أخضر، سماوي، سماوي، أزرق، أزرق فاتح، نيلي فاتح، نيلي فاتح، بنفسجي، وردي، أحمر، برتقالي باهت',
  );
});
