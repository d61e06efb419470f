/*
 * Checks the phone texts: the marks that hold the groups in order, the masking, and the choice of
 * digits and calling code.
 */
import { expect, it } from 'vitest';
import { phoneNumberReplacementText, toPhoneDisplayText } from './PhoneNumber';

const display = '\u2066+963\u200e \u200e944\u200e \u200e123\u200e \u200e456';

it('keeps the order of a number’s groups within Arabic text', () => {
  expect(toPhoneDisplayText('+963944123456', { homeCountry: null, formatDigit: String })).toBe(display);
});

it('masks all but the last three digits, and the invisible marks around each group, too', () => {
  // The isolate mark becomes the first star, and `963` with its trailing mark the four after the
  // plus.
  expect(phoneNumberReplacementText(display)).toBe('*+**** ***** ***** *456');
});

it('uses the clinic’s digits, omits the calling code of its own country, and keeps texts that are no numbers', () => {
  const formatDigit = (digit: number) => new Intl.NumberFormat('ar-SY-u-nu-arab').format(digit);
  const plain = (phone: string, homeCountry: string | null) =>
    toPhoneDisplayText(phone, { homeCountry, formatDigit }).replace(/[\u200e\u2066]/g, '');
  expect(plain('+963944123456', 'SY')).toBe('٠٩٤٤ ١٢٣ ٤٥٦');
  // Not a phone number, so it isn't grouped, yet its digits are still converted.
  expect(plain('12ab', 'SY')).toBe('١٢ab');
  expect(plain('', 'SY')).toBe('');
});
