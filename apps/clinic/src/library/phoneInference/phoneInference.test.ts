/*
 * Checks the country guess and the reading of a picked number, with the device's calendar and
 * number picker mocked. The first table moves from region to time zone to language as the earlier
 * ones fail. The second runs on a device set to Syria, which supplies the country where the number
 * doesn't tell it.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { readCalendar } from '#/device/calendar';
import { askForPhoneNumber } from '#/device/phoneNumberHint';
import { inferPhone } from './inferPhone';
import { tryPhoneNumberHintAutofill } from './tryPhoneNumberHintAutofill';

vi.mock('#/device/calendar', () => ({ readCalendar: vi.fn() }));
vi.mock('#/device/phoneNumberHint', () => ({ askForPhoneNumber: vi.fn() }));

const setDevice = (region: string | null, timeZone: string | null, locale = 'ar') =>
  vi.mocked(readCalendar).mockReturnValue({ region, timeZone, locale, hourCycle: null });

beforeEach(() => setDevice('SY', 'Asia/Damascus'));

it.each([
  ['SY', 'Asia/Dubai', 'ar-SY', 'SY', 'sim-region'],
  ['iq', null, 'ar', 'IQ', 'sim-region'],
  ['001', 'Asia/Dubai', 'ar-001', 'AE', 'timezone'],
  [null, 'Asia/Tokyo', 'ar-EG', 'EG', 'locale'],
  [null, 'Asia/Tokyo', 'not a language', 'US', 'locale'],
])('guesses the country of region %s, zone %s and language %s', (region, zone, locale, countryCode, source) => {
  // Pins the runtime's own locale, so that the last case doesn't depend on the machine: its
  // malformed tag falls through to en-US and gives US, still with `locale` as the source.
  vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockReturnValue({ locale: 'en-US' } as never);
  setDevice(region, zone, locale);
  expect(inferPhone()).toEqual({ countryCode, source });
});

// '0944 123 456' takes SY from the device and is normalized. '+999123' matches no country, but its
// plus sign keeps it as picked, beside the guessed country. '12' matches none either and, without
// a plus, gives null.
it.each([
  ['+963944123456', { phoneNumber: '+963944123456', countryCode: 'SY', countrySource: 'hint' }],
  ['0944 123 456', { phoneNumber: '+963944123456', countryCode: 'SY', countrySource: 'inferred' }],
  ['+999123', { phoneNumber: '+999123', countryCode: 'SY', countrySource: 'inferred' }],
  ['12', null],
  [null, null],
])('reads the picked number %s', async (picked, result) => {
  vi.mocked(askForPhoneNumber).mockResolvedValue(picked);
  expect(await tryPhoneNumberHintAutofill()).toEqual(result);
});
