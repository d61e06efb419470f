import { expect, it } from 'vitest';
import { phoneNumberReplacementText, toPhoneDisplayText } from './PhoneNumber';

const western = { homeCountry: null, formatDigit: String };

it('writes a number so that Arabic text around it doesn’t turn it', () => {
  const display = toPhoneDisplayText('+963944123456', western);
  expect(display).toBe('\u2066+963\u200e \u200e944\u200e \u200e123\u200e \u200e456');
  expect(phoneNumberReplacementText(display)).toBe('*+**** ***** ***** *456');
});

it('writes it in the clinic’s digits, at home without the calling code, and leaves a text that is none', () => {
  const formatDigit = (digit: number) => new Intl.NumberFormat('ar-SY-u-nu-arab').format(digit);
  const plain = (phone: string, homeCountry: string | null) =>
    toPhoneDisplayText(phone, { homeCountry, formatDigit }).replace(/[\u200e\u2066]/g, '');
  expect(plain('+963944123456', 'SY')).toBe('٠٩٤٤ ١٢٣ ٤٥٦');
  expect(plain('12ab', 'SY')).toBe('١٢ab');
  expect(plain('', 'SY')).toBe('');
});
