/** The stored form of an address: letter case and blanks around it make no second account. */
export const foldEmail = (email: string): string => email.trim().toLowerCase();

const ARABIC_ZERO = 0x0660;
const PERSIAN_ZERO = 0x06f0;

/**
 * The stored form of a number: ASCII digits with the country code, nothing else.
 *
 *     foldPhone('+٩٦٣ 944 123-456') // '963944123456'
 */
export const foldPhone = (phone: string): string =>
  phone
    .replace(/[٠-٩۰-۹]/g, (digit) => {
      const code = digit.charCodeAt(0);
      return String(code - (code < PERSIAN_ZERO ? ARABIC_ZERO : PERSIAN_ZERO));
    })
    .replace(/\D/g, '')
    .replace(/^00/, '');
