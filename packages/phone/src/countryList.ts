import { CALLING_CODES } from '@quorvelane/domain/countries';

export type Country = {
  code: string;
  flag: string;
  name: string;
  callingCode: string;
  /** Lower-case: its name in Arabic and English, its code and its calling code. */
  searchText: string;
};

const flagOf = (code: string) =>
  String.fromCodePoint(...[...code].map((letter) => 0x1f1e6 + letter.charCodeAt(0) - 'A'.charCodeAt(0)));

let countries: readonly Country[] | undefined;

/** Every country that has phone numbers, in the order of their Arabic names. */
export const listCountries = (): readonly Country[] => {
  if (countries) return countries;
  const arabic = new Intl.DisplayNames(['ar'], { type: 'region' });
  const english = new Intl.DisplayNames(['en'], { type: 'region' });
  countries = Object.entries(CALLING_CODES)
    .map(([code, callingCode]) => {
      const name = arabic.of(code) ?? code;
      const searchText = `${name} ${english.of(code) ?? ''} ${code} +${callingCode}`.toLowerCase();
      return { code, flag: flagOf(code), name, callingCode: String(callingCode), searchText };
    })
    .sort((one, other) => one.name.localeCompare(other.name, 'ar'));
  return countries;
};
