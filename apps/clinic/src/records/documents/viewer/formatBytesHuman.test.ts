/*
 * Checks the choice of unit, the rounding and the digits.
 */
import { expect, it } from 'vitest';
import { formatBytesHuman } from './formatBytesHuman';

// 1,536,000 is divided by 1000 twice, and 1.536 is rounded to 1.54. Terabytes are the last unit,
// so larger sizes keep growing in it.
it.each([
  [999, '999 byte'],
  [1_000, '1 kB'],
  [1_536_000, '1.54 MB'],
  [2_500_000_000_000_000, '2,500 TB'],
])('writes %s bytes as people read them', (bytes, text) => {
  expect(formatBytesHuman(bytes, 'en')).toBe(text);
});

it('counts by 1024 on demand', () => {
  expect(formatBytesHuman(1536, 'en', { iec: true })).toBe('1.5 KiB');
});

it('writes the digits of the locale', () => {
  // Matches just the beginning, as the unit's spelling is up to `Intl`.
  expect(formatBytesHuman(2_420_000, 'ar-SY-u-nu-arab')).toMatch(/^٢٫٤٢/);
});
