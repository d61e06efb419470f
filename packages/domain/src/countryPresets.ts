import type { Enum } from './enums.ts';

type Currency = Enum<'Currency'>;

/** What a clinic starts with, by where it is. */
export type CountryPreset = {
  /** The first is the country's own. */
  currencies: readonly Currency[];
  timezone: string;
  locale: Enum<'Locale'>;
  /** How numbers are written there. */
  digits: 'arab' | 'latn';
};

const preset = (
  locale: Enum<'Locale'>,
  timezone: string,
  digits: CountryPreset['digits'],
  ...currencies: Currency[]
): CountryPreset => ({ currencies, timezone, locale, digits });

export const COUNTRY_PRESETS: Readonly<Partial<Record<Enum<'country_code'>, CountryPreset>>> = {
  SY: preset('ar_SY', 'Asia/Damascus', 'arab', 'SYP_adjusted2026', 'USD'),
  AE: preset('ar_AE', 'Asia/Dubai', 'latn', 'AED', 'USD'),
  BH: preset('ar_BH', 'Asia/Bahrain', 'arab', 'BHD', 'USD'),
  DJ: preset('ar_DJ', 'Africa/Djibouti', 'arab', 'DJF', 'USD'),
  DZ: preset('ar_DZ', 'Africa/Algiers', 'latn', 'DZD', 'EUR'),
  EG: preset('ar_EG', 'Africa/Cairo', 'arab', 'EGP', 'USD'),
  IQ: preset('ar_IQ', 'Asia/Baghdad', 'arab', 'IQD', 'USD'),
  JO: preset('ar_JO', 'Asia/Amman', 'arab', 'JOD', 'USD'),
  KM: preset('ar_KM', 'Indian/Comoro', 'arab', 'KMF', 'EUR'),
  KW: preset('ar_KW', 'Asia/Kuwait', 'arab', 'KWD', 'USD'),
  LB: preset('ar_LB', 'Asia/Beirut', 'arab', 'USD', 'LBP'),
  LY: preset('ar_LY', 'Africa/Tripoli', 'latn', 'LYD', 'USD'),
  MA: preset('ar_MA', 'Africa/Casablanca', 'latn', 'MAD', 'EUR'),
  MR: preset('ar_MR', 'Africa/Nouakchott', 'latn', 'MRU', 'EUR'),
  OM: preset('ar_OM', 'Asia/Muscat', 'arab', 'OMR', 'USD'),
  PS: preset('ar_PS', 'Asia/Hebron', 'arab', 'ILS', 'JOD', 'USD'),
  QA: preset('ar_QA', 'Asia/Qatar', 'arab', 'QAR', 'USD'),
  SA: preset('ar_SA', 'Asia/Riyadh', 'arab', 'SAR', 'USD'),
  SD: preset('ar_SD', 'Africa/Khartoum', 'arab', 'SDG', 'USD'),
  SO: preset('ar_SO', 'Africa/Mogadishu', 'arab', 'SOS', 'USD'),
  TN: preset('ar_TN', 'Africa/Tunis', 'latn', 'TND', 'EUR'),
  YE: preset('ar_YE', 'Asia/Aden', 'arab', 'YER', 'USD'),
};

export const presetFor = (country: string | null | undefined): CountryPreset | undefined =>
  country && Object.hasOwn(COUNTRY_PRESETS, country)
    ? COUNTRY_PRESETS[country as keyof typeof COUNTRY_PRESETS]
    : undefined;
