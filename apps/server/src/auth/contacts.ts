import { foldEmail } from '@quorvelane/domain/foldEmail';
import { z } from 'zod';
import { AuthError } from './AuthError.ts';

/** An address or a number in its stored form. A one-time code proves whose it is. */
export type Contact = { email: string } | { phone: string };

const ARABIC_ZERO = 0x0660;
const PERSIAN_ZERO = 0x06f0;

/** The digits of a typed text as ASCII, without all that stands between them. */
export const toDigits = (text: string): string =>
  text
    .replace(/[٠-٩۰-۹]/g, (digit) => {
      const code = digit.charCodeAt(0);
      return String(code - (code < PERSIAN_ZERO ? ARABIC_ZERO : PERSIAN_ZERO));
    })
    .replace(/\D/g, '');

/**
 * The stored form of a number: ASCII digits with the country code, nothing else.
 *
 *     foldPhone('+٩٦٣ 944 123-456') // '963944123456'
 */
export const foldPhone = (phone: string): string => toDigits(phone).replace(/^00/, '');

/** No national number but one that begins with 0 has more digits. */
const LONGEST_NATIONAL_NUMBER = 10;

const hasCountryCode = (phone: string) => {
  const digits = toDigits(phone);
  if (/^\s*\+/.test(phone) || digits.startsWith('00')) return true;
  return digits.length > LONGEST_NATIONAL_NUMBER && !digits.startsWith('0');
};

/** The longest that mail servers take (RFC 5321). Whatever is longer would only swell the lists in which it stands. */
const emailSchema = z.email().max(254);

/** Whether an account can have the address; for its stored form. */
export const isEmail = (folded: string): boolean => emailSchema.safeParse(folded).success;

export const readEmail = (email: string): string => {
  const folded = foldEmail(email);
  if (isEmail(folded)) return folded;
  throw new AuthError(400, 'email_address_invalid', 'Unable to validate email address: invalid format');
};

/**
 * Whether Apple forwards what is sent there to an address that the person hides. Its letters are random: without their
 * account with Apple, nobody would know what to type.
 */
export const isAppleRelay = (email: string): boolean => email.endsWith('@privaterelay.appleid.com');

/** National numbers are refused: signing in adds the country code, and would find another account or none. */
export const readPhone = (phone: string): string => {
  const folded = foldPhone(phone);
  if (!/^\d{8,15}$/.test(folded)) throw new AuthError(400, 'validation_failed', 'Invalid phone number format');
  if (hasCountryCode(phone)) return folded;
  throw new AuthError(400, 'phone_country_code_missing', 'Invalid phone number format (E.164 required)');
};

export const readContact = ({ email, phone }: { email?: string; phone?: string }): Contact => {
  if (email) return { email: readEmail(email) };
  if (phone) return { phone: readPhone(phone) };
  throw new AuthError(400, 'validation_failed', 'missing email or phone');
};

export const addressOf = (contact: Contact): string => ('email' in contact ? contact.email : contact.phone);

export const kindOf = (contact: Contact): 'email' | 'phone' => ('email' in contact ? 'email' : 'phone');

export const contactOf = (address: string): Contact =>
  address.includes('@') ? { email: address } : { phone: address };
