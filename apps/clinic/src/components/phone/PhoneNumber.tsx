import { formatPhoneOrThrow } from '@quorvelane/phone/phoneNumbers';
import { useCallback } from 'react';
import type { TextProps } from 'react-native';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { SensitiveText } from '../sensitive/SensitiveText';

const RTL_MARK = '\u200f';
const LTR_MARK = '\u200e';
const LTR_ISOLATE = '\u2066';

/** Formats a phone number; a text that is none is returned as it is. */
export const formatPhoneOrUnformatted = (phone: string, isWrapped = true, homeCountry: string | null = null) => {
  try {
    const formatted = formatPhoneOrThrow(phone, undefined, homeCountry);
    return isWrapped ? RTL_MARK + formatted + RTL_MARK : formatted;
  } catch {
    return phone;
  }
};

/** Formats a phone number in the clinic's digits, with marks that keep its order within Arabic text. */
export const toPhoneDisplayText = (
  phone: string | null | undefined,
  { homeCountry, formatDigit }: { homeCountry: string | null; formatDigit: (digit: number) => string },
) => {
  const formatted = formatPhoneOrUnformatted(phone ?? '', false, homeCountry);
  const digits = formatted.replace(/\d/g, (digit) => formatDigit(Number(digit)));
  return LTR_ISOLATE + digits.replace(/\s/g, `${LTR_MARK} ${LTR_MARK}`);
};

export const useFormattedPhoneNumber = () => {
  const { numberFormatter } = useLocale();
  const homeCountry = useHomeCountry();
  return useCallback(
    (phone: string | null | undefined) =>
      toPhoneDisplayText(phone, { homeCountry, formatDigit: (digit) => numberFormatter.format(digit) }),
    [numberFormatter, homeCountry],
  );
};

/** Masks all but the last three characters of a number, its spaces and its plus sign. */
export const phoneNumberReplacementText = (text: string) =>
  text.length <= 3 ? text : text.slice(0, -3).replace(/[^ +]/g, '*') + text.slice(-3);

export function PhoneNumber({ value, ...props }: TextProps & { value: string | null | undefined }) {
  const display = useFormattedPhoneNumber()(value);
  return (
    <SensitiveText replacementText={phoneNumberReplacementText(display)} {...props}>
      {display}
    </SensitiveText>
  );
}
