/*
 * Checks form values and answers with an Arabic message, or with undefined when nothing is wrong.
 * Single checks can be chained by the two compose functions, which stop at the first answer other
 * than undefined. The phone checks leave parsing and number types to the phone package and turn
 * its outcome into messages; the check for signing in builds on them and on the e-mail check.
 */
import { toWesternDigits } from '@quorvelane/domain/arabic';
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { isPhoneNumberOfType, parsePhoneNumberOrThrow } from '@quorvelane/phone/phoneNumbers';

export {
  detectCountryFromPhone,
  isPhoneNumberOfType,
  parsePhoneNumberOrThrow,
} from '@quorvelane/phone/phoneNumbers';

/** Returns what is wrong with a value, or nothing. */
export type Validator<Value = unknown> = (value: Value) => string | undefined | null;
export type AsyncValidator<Value = unknown> = (value: Value) => ReturnType<Validator> | Promise<ReturnType<Validator>>;

/** Runs validators in order and returns the first result. */
export const composeValidators =
  <Value>(...validators: (AsyncValidator<Value> | null | undefined)[]) =>
  async (value: Value): Promise<string | undefined | null> => {
    // A later validator doesn't start before the earlier ones have answered undefined. A null
    // entry in the list is skipped, while a null answer ends the chain.
    for (const validate of validators) {
      const answer = await validate?.(value);
      if (answer !== undefined) return answer;
    }
    return undefined;
  };

export const composeValidatorsSync =
  <Value>(...validators: (Validator<Value> | null | undefined)[]) =>
  (value: Value): string | undefined | null => {
    // Nothing is awaited here, so a promise would itself count as the answer; the type therefore
    // admits none.
    for (const validate of validators) {
      const answer = validate?.(value);
      if (answer !== undefined) return answer;
    }
    return undefined;
  };

/** Whether nothing was entered; a space and the number 0 count as entered. */
export const isBlank = (value: unknown) => value === undefined || value === null || value === '';

export const REQUIRED_ERROR = 'هذا الحقل إجباريّ';
export const required: Validator = (value) => {
  // Text made of spaces alone and an empty list are empty too, but 0 and false are not.
  const isEmpty =
    isBlank(value) || (typeof value === 'string' && !value.trim()) || (Array.isArray(value) && !value.length);
  return isEmpty ? REQUIRED_ERROR : undefined;
};

/**
 * The limit is spelled out in words, so this text doesn't follow a change of MAX_TEXT_LENGTH.
 */
export const TOO_LONG_ERROR = 'النص طويل جدًّا: عشرة آلاف حرف على الأكثر';
/** The server takes no longer text. */
export const validateLength: Validator<string | null | undefined> = (text) =>
  (text?.length ?? 0) > MAX_TEXT_LENGTH ? TOO_LONG_ERROR : undefined;

export const CURRENCY_REQUIRED_WITH_AMOUNT_ERROR = 'اختر العملة';
export const AMOUNT_REQUIRED_WITH_CURRENCY_ERROR = 'أدخل المبلغ أو اترك الحقلين فارغين';

export const currencyPairingError = (amount: unknown, currency: unknown) =>
  isBlank(currency) && !isBlank(amount) ? CURRENCY_REQUIRED_WITH_AMOUNT_ERROR : undefined;

/**
 * Where the amount isn't optional this stays silent, and its absence has to be caught by another
 * check, such as `required`.
 */
export const amountPairingError = (amount: unknown, currency: unknown, optional: boolean) =>
  optional && isBlank(amount) && !isBlank(currency) ? AMOUNT_REQUIRED_WITH_CURRENCY_ERROR : undefined;

const CALLED_TYPES = ['MOBILE', 'FIXED_LINE', 'FIXED_LINE_OR_MOBILE', 'VOIP', 'PERSONAL_NUMBER'];
export const INVALID_PHONE_ERROR = 'رقم الهاتف غير صحيح';

/** Refuses numbers that belong to no person, such as service numbers. */
export const validatePhoneNumberType =
  (country?: string | null): Validator<string> =>
  (phone) =>
    isPhoneNumberOfType(phone, CALLED_TYPES, country) ? undefined : 'يجب إدخال رقم هاتف جوّال أو أرضيّ';

export const validatePhoneNumber =
  (country?: string | null): Validator<string> =>
  (phone) => {
    try {
      parsePhoneNumberOrThrow(phone, country);
      return undefined;
    } catch {
      return INVALID_PHONE_ERROR;
    }
  };

/**
 * The domain needs a dot with something on both sides: rana@clinic fails, and so does
 * rana@clinic..sy.
 */
const EMAIL = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/;

const INVALID_EMAIL_ERROR = 'البريد الإلكتروني غير صحيح';
export const validateEmail: Validator<string> = (text) =>
  EMAIL.test((text ?? '').trim()) ? undefined : INVALID_EMAIL_ERROR;

/** Codes reach mobiles, and numbers of countries that don't tell mobiles from fixed lines. */
export const validateMobilePhone =
  (country?: string | null): Validator<string> =>
  (phone) =>
    isPhoneNumberOfType(phone, ['MOBILE', 'FIXED_LINE_OR_MOBILE'], country) ? undefined : 'أدخل رقم هاتف جوّال';

/** A way to reach somebody for signing in: an e-mail address, or a phone that receives messages. */
export const validateEmailOrMobilePhone = (
  text: string,
  { requireCountryCode = false }: { requireCountryCode?: boolean } = {},
): string | undefined => {
  const typed = text.trim();
  // One Latin letter is enough to treat the input as an e-mail address, so `rana` gets the message
  // about e-mail, not the one about phones.
  if (typed.includes('@') || /[a-z]/i.test(typed)) {
    return validateEmail(typed) ?? undefined;
  }
  if (validatePhoneNumber()(typed)) return INVALID_PHONE_ERROR;
  // Once converted, ٠٠٩٦٣ reads 00963 and matches. `\D*` passes over direction marks before the +
  // or 00; 0944123456 has neither prefix, so it gets this message even though it could be parsed.
  if (requireCountryCode && !/^\D*(\+|00)/.test(toWesternDigits(typed)))
    return 'يبدأ الرقم برمز الدولة، مثل \u200e+963';
  return validateMobilePhone()(typed) ?? undefined;
};
