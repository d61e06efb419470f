import { dropDirectionMarks, toWesternDigits } from '@quorvelane/domain/arabic';
import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import {
  type CountryCode,
  getExampleNumber,
  isSupportedCountry,
  type NumberType,
  type PhoneNumber,
  parsePhoneNumberWithError,
} from 'libphonenumber-js/max';
import examples from 'libphonenumber-js/mobile/examples';

/** For a clinic whose country nobody knows. */
export const DEFAULT_PHONE_COUNTRY = 'SY' satisfies CountryCode;
export const ARABIC_SPEAKING_COUNTRIES: readonly string[] = Object.keys(COUNTRY_PRESETS);

/** A stored country as two capital letters, where it is one. */
export const toCountryCode = (country: string | null | undefined): string | undefined => {
  const code = country?.trim().toUpperCase() ?? '';
  return /^[A-Z]{2}$/.test(code) && isSupportedCountry(code) ? code : undefined;
};

const countryOf = (country: string | null | undefined) =>
  (toCountryCode(country) ?? DEFAULT_PHONE_COUNTRY) as CountryCode;

/** Western digits, without the invisible marks that keep a number in its order inside Arabic text. */
const plain = (text: string) => dropDirectionMarks(toWesternDigits(text)).trim();

/** Reads a number; one without a calling code is a number of the country. Throws when there is none. */
export const parsePhoneNumberOrThrow = (text: string, country?: string | null): PhoneNumber => {
  const typed = plain(text);
  const number = parsePhoneNumberWithError(typed.replace(/^00/, '+'), countryOf(country));
  if (!number.isValid()) throw new Error('Not a phone number');
  return number;
};

const parse = (text: string, country?: string | null): PhoneNumber | undefined => {
  try {
    return parsePhoneNumberOrThrow(text, country);
  } catch {
    return undefined;
  }
};

/** "+963944123456". Throws when the text is no number. */
export const normalizePhoneToE164 = (text: string, country?: string | null): string =>
  parsePhoneNumberOrThrow(text, country).number;

const BETWEEN_NUMBERS = /[\s/\\,،;؛|–-]+/;

/** Reads one number after the other; nothing when any part belongs to none. */
const readInTurn = (parts: readonly string[], country?: string | null): string[] | undefined => {
  for (let end = parts.length; end > 0; end--) {
    const number = parse(parts.slice(0, end).join(' '), country)?.number;
    const rest = number && (end === parts.length ? [] : readInTurn(parts.slice(end), country));
    if (rest) return [number, ...rest];
  }
  return undefined;
};

/**
 * The numbers of one field: people also write two into it, as "0944 123 456 / 0933 765 432". Empty when it holds none.
 */
export const readPhoneNumbers = (text: string, country?: string | null): string[] => {
  const whole = parse(text, country)?.number;
  return whole ? [whole] : (readInTurn(plain(text).split(BETWEEN_NUMBERS).filter(Boolean), country) ?? []);
};

/** Each number once, in its order. What can't be read as a number stays as it was written. */
export const normalizePhoneNumbersToE164 = (numbers: readonly string[], country?: string | null): string[] => [
  ...new Set(
    numbers
      .flatMap((text) => {
        const read = readPhoneNumbers(text, country);
        return read.length > 0 ? read : [text.trim()];
      })
      .filter(Boolean),
  ),
];

/** The sign-in service stores numbers without their "+". */
export const normalizeAuthPhoneToE164 = (phone: string): string =>
  normalizePhoneToE164(phone.startsWith('+') ? phone : `+${phone}`);

/**
 * A number as people write it: as a national one for those at home, else with its calling code. Throws when the
 * text is no number.
 */
export const formatPhoneOrThrow = (text: string, country?: string | null, homeCountry?: string | null): string => {
  const number = parsePhoneNumberOrThrow(text, country ?? homeCountry);
  const isAtHome = homeCountry != null && number.country === toCountryCode(homeCountry);
  return isAtHome ? number.formatNational() : number.formatInternational();
};

export const formatPhoneForViewer = (phone: string, viewerCountry?: string | null): string => {
  const number = parse(phone);
  if (!number) return phone;
  return number.country && number.country === toCountryCode(viewerCountry)
    ? number.formatNational()
    : number.formatInternational();
};

/** Always begins with "+" and the calling code, even where the rest is no whole number yet. */
export const toInternationalPhone = (text: string, country?: string | null): string => {
  const number = parse(text, country);
  if (number) return number.number;
  const digits = plain(text).replace(/^00/, '+');
  if (digits.startsWith('+')) return `+${digits.replace(/\D/g, '')}`;
  return `+${callingCodeOf(countryOf(country))}${digits.replace(/\D/g, '').replace(/^0+/, '')}`;
};

const callingCodeOf = (country: CountryCode) => getExampleNumber(country, examples)?.countryCallingCode ?? '';

/** Replaces the calling code of the country that was chosen before: people often type the number first. */
export const movePhoneToCountry = (text: string, from: string, to: string): string =>
  toInternationalPhone(plain(text).replace(`+${callingCodeOf(countryOf(from))}`, ''), to);

export const detectCountryFromPhone = (text: string, country?: string | null): string | undefined => {
  const typed = plain(text);
  if (!typed) return undefined;
  try {
    return parsePhoneNumberWithError(typed, countryOf(country)).country;
  } catch {
    return undefined;
  }
};

export const isPhoneNumberOfType = (text: string, types: readonly string[], country?: string | null): boolean => {
  const type: NumberType = parse(text, country)?.getType();
  return type !== undefined && types.includes(type);
};

/** Messages reach mobiles, and numbers of countries that don't tell mobiles from fixed lines. */
export const phoneSupportsReminders = (phone: string): boolean =>
  isPhoneNumberOfType(phone, ['MOBILE', 'FIXED_LINE_OR_MOBILE']);

/** A number of the country that can be shown as an example. */
export const examplePhoneNumber = (country?: string | null) => {
  const example = getExampleNumber(countryOf(country), examples);
  return { national: example?.formatNational() ?? '', international: example?.formatInternational() ?? '' };
};
