/*
 * Checks how written numbers become stored ones and back, mostly from the view of a Syrian clinic,
 * where a number without a calling code is read as Syrian.
 */
import { expect, it } from 'vitest';
import {
  detectCountryFromPhone,
  formatPhoneOrThrow,
  isPhoneNumberOfType,
  movePhoneToCountry,
  normalizePhoneNumbersToE164,
  phoneSupportsReminders,
  readPhoneNumbers,
  toInternationalPhone,
} from './phoneNumbers.ts';

it('reads numbers of the clinic’s country in any digits, each once, and keeps what it can’t read', () => {
  // The first two are one number in two spellings and fall together in a set; the blank entry is
  // trimmed to nothing and dropped.
  expect(normalizePhoneNumbersToE164(['0770 123 4567', '+964 770 123 4567', ' ', 'تحويلة 12'], 'IQ')).toEqual([
    '+9647701234567',
    'تحويلة 12',
  ]);
  // The invisible mark has to go before the leading "00" can be seen and turned into "+".
  expect(normalizePhoneNumbersToE164(['٠٩٤٤ ١٢٣ ٤٥٦', '\u206600963944123456'], 'SY')).toEqual(['+963944123456']);
});

// Parts are joined from the longest run down. In "0944 123 456 / 12" three parts make a number,
// but "12" is left over, so the whole field gives nothing.
it.each([
  ['0944 123 456 / 0933 765 432', ['+963944123456', '+963933765432']],
  ['٠٩٤٤١٢٣٤٥٦، ٠١١ ٢٢٣ ٣٤٤٥', ['+963944123456', '+963112233445']],
  ['0944123456-0933765432', ['+963944123456', '+963933765432']],
  ['+963944123456 00964 770 123 4567', ['+963944123456', '+9647701234567']],
  ['0944-123-456', ['+963944123456']],
  ['0944 123 456 / 12', []],
  ['0944 123 45', []],
])('reads the numbers of "%s"', (text, numbers) => {
  expect(readPhoneNumbers(text, 'SY')).toEqual(numbers);
});

it('writes a number as those at home do, and for others with its calling code', () => {
  expect(formatPhoneOrThrow('+963944123456', undefined, 'SY')).toBe('0944 123 456');
  expect(formatPhoneOrThrow('+963944123456', undefined, 'IQ')).toBe('+963 944 123 456');
  expect(() => formatPhoneOrThrow('12')).toThrow();
});

it('begins every stored number with its calling code, whole or not', () => {
  expect(toInternationalPhone('0944123456', 'SY')).toBe('+963944123456');
  // Too short to be valid, so it is put together by hand: the leading zero goes and 963 comes
  // before 94412.
  expect(toInternationalPhone('0944 12', 'SY')).toBe('+96394412');
});

it('takes a number along to the country that is chosen after it', () => {
  // This gives "+963791234567"; the move cuts off "+963" and reads 791234567 as Jordanian.
  const written = toInternationalPhone('0791234567', 'SY');
  expect(movePhoneToCountry(written, 'SY', 'JO')).toBe('+962791234567');
});

it('knows a number’s country and whether messages reach it', () => {
  expect(detectCountryFromPhone('+9647701234567')).toBe('IQ');
  expect(isPhoneNumberOfType('+963112234567', ['FIXED_LINE'])).toBe(true);
  expect(phoneSupportsReminders('+963944123456')).toBe(true);
  expect(phoneSupportsReminders('+963112234567')).toBe(false);
});
