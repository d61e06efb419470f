import { foldText } from '@quorvelane/domain/arabic';
import { CALLING_CODES } from '@quorvelane/domain/countries';

export type Country = {
  code: string;
  flag: string;
  name: string;
  callingCode: string;
  /** Folded: its name in Arabic and English, its code and its calling code. */
  searchText: string;
};

export const flagOf = (code: string) =>
  String.fromCodePoint(...[...code].map((letter) => 0x1f1e6 + letter.charCodeAt(0) - 'A'.charCodeAt(0)));

/** Devices write "سوريا", its people "سورية". */
const OTHER_NAMES: Readonly<Record<string, string>> = { SY: 'سورية' };

let countries: readonly Country[] | undefined;

/** Every country that has phone numbers, in the order of their Arabic names. */
export const listCountries = (): readonly Country[] => {
  if (countries) return countries;
  const arabic = new Intl.DisplayNames(['ar'], { type: 'region' });
  const english = new Intl.DisplayNames(['en'], { type: 'region' });
  countries = Object.entries(CALLING_CODES)
    .map(([code, callingCode]) => {
      const name = arabic.of(code) ?? code;
      const names = [name, OTHER_NAMES[code], english.of(code)].filter(Boolean).join(' ');
      return {
        code,
        flag: flagOf(code),
        name,
        callingCode: String(callingCode),
        searchText: foldText(`${names} ${code} +${callingCode}`),
      };
    })
    .sort((one, other) => one.name.localeCompare(other.name, 'ar'));
  return countries;
};

/** Those whose name or code holds what was typed, however it is spelled. */
export const searchCountries = (among: readonly Country[], typed: string): readonly Country[] => {
  const query = foldText(typed.trim());
  return among.filter(({ searchText }) => searchText.includes(query));
};
