/*
 * Guesses a country for phone numbers from the device's settings. The region is asked first, then
 * the time zone, then the language, with a default country as the last resort. `source` names the
 * one that decided, so callers can tell a real hint from the default.
 */
import { DEFAULT_PHONE_COUNTRY, toCountryCode } from '@quorvelane/phone/phoneNumbers';
import { readCalendar } from '#/device/calendar';

export type PhoneCountryGuess = {
  countryCode: string;
  source: 'sim-region' | 'timezone' | 'locale' | 'default';
};

/**
 * A zone that isn't listed, such as Asia/Tokyo, gives no country and leaves the decision to the
 * locale.
 */
const COUNTRY_OF_TIME_ZONE: Readonly<Record<string, string>> = {
  'Asia/Damascus': 'SY',
  'Asia/Beirut': 'LB',
  'Asia/Amman': 'JO',
  'Asia/Baghdad': 'IQ',
  'Asia/Riyadh': 'SA',
  'Asia/Kuwait': 'KW',
  'Asia/Qatar': 'QA',
  'Asia/Bahrain': 'BH',
  'Asia/Dubai': 'AE',
  'Asia/Muscat': 'OM',
  'Asia/Aden': 'YE',
  'Asia/Jerusalem': 'IL',
  'Asia/Gaza': 'PS',
  'Asia/Hebron': 'PS',
  'America/New_York': 'US',
  'America/Los_Angeles': 'US',
  'America/Chicago': 'US',
  'America/Toronto': 'CA',
  'Asia/Istanbul': 'TR',
  'Europe/Istanbul': 'TR',
  'Asia/Tehran': 'IR',
  'Africa/Cairo': 'EG',
  'Africa/Tripoli': 'LY',
  'Africa/Tunis': 'TN',
  'Africa/Algiers': 'DZ',
  'Africa/Casablanca': 'MA',
  'Africa/Khartoum': 'SD',
  'Europe/Berlin': 'DE',
  'Europe/Paris': 'FR',
  'Europe/London': 'GB',
  'Europe/Stockholm': 'SE',
  'Europe/Amsterdam': 'NL',
};

const countryFromLocale = (tag: string): string | undefined => {
  try {
    return toCountryCode(new Intl.Locale(tag).region);
  } catch {
    // `Intl.Locale` throws on a malformed tag such as 'not a language'. Returning undefined lets
    // the next guess have its turn.
    return undefined;
  }
};

/** The country that a number without a calling code most likely belongs to. */
export const inferPhone = (): PhoneCountryGuess => {
  const { region, timeZone, locale } = readCalendar();
  // The order of these keys is the order of preference, since `Object.keys` keeps it and the first
  // guess with a value wins. With region '001' and zone Asia/Dubai, the region yields no country,
  // so the result is AE from `timezone`.
  const guesses = {
    'sim-region': toCountryCode(region),
    timezone: COUNTRY_OF_TIME_ZONE[timeZone ?? ''],
    locale: countryFromLocale(locale) ?? countryFromLocale(new Intl.DateTimeFormat().resolvedOptions().locale),
    default: DEFAULT_PHONE_COUNTRY,
  };
  const source = (Object.keys(guesses) as (keyof typeof guesses)[]).find((name) => guesses[name]) ?? 'default';
  return { countryCode: guesses[source] ?? DEFAULT_PHONE_COUNTRY, source };
};
