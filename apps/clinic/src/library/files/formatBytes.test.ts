/*
 * Pins where one unit gives way to the next, that terabytes are the last, and the Arabic digits
 * and units.
 */
import { expect, it } from 'vitest';
import { formatBytes } from './formatBytes';

it.each([
  [0, '0B'],
  [1023, '1,023B'],
  [1536, '1.5kB'],
  [3 * 1024 ** 2, '3.0MB'],
  [5000 * 1024 ** 4, '5,000.0TB'],
])('writes %i bytes as %s', (bytes, text) => {
  expect(formatBytes(bytes, 'en')).toBe(text);
});

it('writes the digits and units of the locale', () => {
  expect(formatBytes(3.1 * 1024 ** 2, 'ar-SY')).toBe('٣٫١ م.ب');
});
