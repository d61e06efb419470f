import { addArabicCountries } from './addArabicCountries';

/**
 * On iPhones the engine writes numbers in one piece, and in the digits, length and signs that the system prefers.
 * Replacing that costs some 10 ms at start.
 */
export const polyfillNumbers = async () => {
  await import('@formatjs/intl-numberformat/polyfill-force.js');
  await import('@formatjs/intl-numberformat/locale-data/ar.js');
  await import('@formatjs/intl-numberformat/locale-data/en.js');
  addArabicCountries(Intl.NumberFormat);
};
