/*
 * Pins the widths at which the toolbar's density changes, and the labels and paddings that follow
 * from it.
 */
import { expect, it } from 'vitest';
import { SORT_LABELS, SORT_LABELS_SHORT } from '../order/orderLabels';
import { densityForWidth, labelFor, toolbarPaddingClass } from './toolbarDensity';

// Each limit is tested from both sides: 800 is still 'full' and 799 is not, 620 is 'short' and 619
// is 'minimal'.
it.each([
  ['before it is measured', 0, 'الأحدث إضافةً', 'full'],
  ['in a wide window', 800, 'الأحدث إضافةً', 'full'],
  ['in a narrower one', 799, 'إضافةً', 'short'],
  ['where that just fits', 620, 'إضافةً', 'short'],
  ['on a phone', 619, 'إضافةً', 'minimal'],
])('names the order %s', (_, width, label, density) => {
  expect(densityForWidth(width)).toBe(density);
  expect(labelFor(densityForWidth(width), { full: SORT_LABELS.created, short: SORT_LABELS_SHORT.created })).toBe(label);
});

it('narrows the padding of buttons only where there is little room, and not if told so', () => {
  expect(toolbarPaddingClass('full')).toBeUndefined();
  expect(toolbarPaddingClass('minimal', false)).toBeUndefined();
  // Compares the two classes with each other, so that their values can change freely.
  expect(toolbarPaddingClass('minimal')).not.toBe(toolbarPaddingClass('short'));
});
