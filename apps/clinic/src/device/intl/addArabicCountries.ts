import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';

/** Where Arabic is written with Western digits, unless a clinic chooses others. */
const WESTERN_DIGITS = ['AE', 'DZ', 'LY', 'MA', 'TN'];
/** Where Western digits have a comma before their decimals. */
const DECIMAL_COMMA = ['DZ', 'LB', 'LY', 'MA', 'MR', 'TN'];

type LocaleData = {
  /** The known digits, the usual ones first. */
  nu: readonly string[];
  numbers?: { symbols: { latn: { decimal: string; group: string } } };
};
type Polyfill = {
  localeData: { ar: LocaleData };
  __addLocaleData: (added: { locale: string; data: LocaleData }) => void;
};

const withDecimalComma = ({ symbols, ...numbers }: NonNullable<LocaleData['numbers']>) => ({
  ...numbers,
  symbols: { ...symbols, latn: { ...symbols.latn, decimal: ',', group: '.' } },
});

/**
 * Lets a polyfill write the numbers of each country as browsers do. Its data for Arabic has Western digits; that for a
 * single country would be the same text again, 90 kB each for numbers.
 */
export const addArabicCountries = (service: unknown) => {
  const polyfill = service as Polyfill;
  const arabic = polyfill.localeData.ar;
  for (const country of Object.keys(COUNTRY_PRESETS)) {
    const { numbers } = arabic;
    polyfill.__addLocaleData({
      locale: `ar-${country}`,
      data: {
        ...arabic,
        ...(!WESTERN_DIGITS.includes(country) && { nu: ['arab', ...arabic.nu] }),
        ...(numbers && DECIMAL_COMMA.includes(country) && { numbers: withDecimalComma(numbers) }),
      },
    });
  }
};
