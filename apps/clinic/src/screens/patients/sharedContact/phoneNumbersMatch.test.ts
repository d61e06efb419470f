/*
 * Lists pairs of written numbers with the expected answer, including short ones, which must be
 * equal, and texts without digits, which match nothing.
 */
import { expect, it } from 'vitest';
import { phoneNumbersMatch } from './phoneNumbersMatch';

it.each([
  ['0944 123 456', '+963944123456', true],
  ['٠٩٤٤ ١٢٣ ٤٥٦', '+963944123456', true],
  ['00963 944-123-456', '0944123456', true],
  ['944123456', '+963 944 123 456', true],
  ['2233445', '+963112233445', true],
  ['0944123456', '0944123457', false],
  ['223344', '011223344', false],
  ['112', '112', true],
  ['112', '113', false],
  ['تحويلة', 'رقم الجار', false],
  ['', '', false],
])('tells whether "%s" and "%s" are the same number: %s', (a, b, expected) => {
  // Checked both ways round, since the answer mustn't depend on the order.
  expect(phoneNumbersMatch(a, b)).toBe(expected);
  expect(phoneNumbersMatch(b, a)).toBe(expected);
});
