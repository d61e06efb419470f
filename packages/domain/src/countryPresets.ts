import type { Enum } from './enums.ts';

type Currency = Enum<'Currency'>;

/** What a clinic starts with, by where it is. */
export type CountryPreset = {
  /** The first is the one in which a clinic there usually sets its prices. */
  currencies: readonly Currency[];
  /** Whether a new clinic is asked which of them it takes. */
  offerCurrencyChoice: boolean;
  timezone: string;
  locale: Enum<'Locale'>;
  /** The locale as `Intl` writes it: "ar-SY". */
  intlLocale: string;
  /** How numbers are written there. */
  digits: 'arab' | 'latn';
  workingDays: readonly Weekday[];
  /** The opening hours of each working day, in local time. */
  shifts: readonly Shift[];
};

type Weekday = Enum<'day_of_week'>;
type Shift = { start: string; end: string };

const SATURDAY_TO_THURSDAY: readonly Weekday[] = ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday'];
const MONDAY_TO_SATURDAY: readonly Weekday[] = ['monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'];

/** Where clinics usually take more than one currency. */
const SEVERAL_CURRENCIES: readonly Enum<'Locale'>[] = [
  'ar_SY',
  'ar_IQ',
  'ar_LB',
  'ar_LY',
  'ar_PS',
  'ar_SD',
  'ar_SO',
  'ar_YE',
];

/** Reads hours such as "9-13 16-21". */
const shiftsOf = (hours: string): Shift[] =>
  hours.split(' ').map((shift) => {
    const [start = '', end = ''] = shift.split('-').map((hour) => `${hour.padStart(2, '0')}:00`);
    return { start, end };
  });

const preset = (
  locale: Enum<'Locale'>,
  timezone: string,
  digits: CountryPreset['digits'],
  workingDays: readonly Weekday[],
  hours: string,
  ...currencies: Currency[]
): CountryPreset => ({
  currencies,
  offerCurrencyChoice: SEVERAL_CURRENCIES.includes(locale),
  timezone,
  locale,
  intlLocale: locale.replace('_', '-'),
  digits,
  workingDays,
  shifts: shiftsOf(hours),
});

export const COUNTRY_PRESETS: Readonly<Partial<Record<Enum<'country_code'>, CountryPreset>>> = {
  SY: preset('ar_SY', 'Asia/Damascus', 'arab', SATURDAY_TO_THURSDAY, '10-14 17-21', 'SYP_adjusted2026', 'USD'),
  AE: preset('ar_AE', 'Asia/Dubai', 'latn', MONDAY_TO_SATURDAY, '10-20', 'AED', 'USD'),
  BH: preset('ar_BH', 'Asia/Bahrain', 'arab', SATURDAY_TO_THURSDAY, '9-13 16-20', 'BHD', 'USD'),
  DJ: preset('ar_DJ', 'Africa/Djibouti', 'arab', SATURDAY_TO_THURSDAY, '8-12 16-19', 'DJF', 'USD'),
  DZ: preset('ar_DZ', 'Africa/Algiers', 'latn', SATURDAY_TO_THURSDAY, '9-17', 'DZD', 'EUR'),
  EG: preset('ar_EG', 'Africa/Cairo', 'arab', SATURDAY_TO_THURSDAY, '13-22', 'EGP', 'USD'),
  IQ: preset('ar_IQ', 'Asia/Baghdad', 'arab', SATURDAY_TO_THURSDAY, '15-21', 'IQD', 'USD'),
  JO: preset('ar_JO', 'Asia/Amman', 'arab', SATURDAY_TO_THURSDAY, '10-19', 'JOD', 'USD'),
  KM: preset('ar_KM', 'Indian/Comoro', 'arab', MONDAY_TO_SATURDAY, '8-13 15-18', 'KMF', 'EUR'),
  KW: preset('ar_KW', 'Asia/Kuwait', 'arab', SATURDAY_TO_THURSDAY, '9-13 16-21', 'KWD', 'USD'),
  LB: preset('ar_LB', 'Asia/Beirut', 'arab', MONDAY_TO_SATURDAY, '9-18', 'USD', 'LBP'),
  LY: preset('ar_LY', 'Africa/Tripoli', 'latn', SATURDAY_TO_THURSDAY, '10-14 17-21', 'LYD', 'USD'),
  MA: preset('ar_MA', 'Africa/Casablanca', 'latn', MONDAY_TO_SATURDAY, '9-13 15-19', 'MAD', 'EUR'),
  MR: preset('ar_MR', 'Africa/Nouakchott', 'latn', MONDAY_TO_SATURDAY, '9-13 16-19', 'MRU', 'EUR'),
  OM: preset('ar_OM', 'Asia/Muscat', 'arab', SATURDAY_TO_THURSDAY, '9-13 16-21', 'OMR', 'USD'),
  PS: preset('ar_PS', 'Asia/Hebron', 'arab', SATURDAY_TO_THURSDAY, '9-17', 'ILS', 'JOD', 'USD'),
  QA: preset('ar_QA', 'Asia/Qatar', 'arab', SATURDAY_TO_THURSDAY, '9-13 16-21', 'QAR', 'USD'),
  SA: preset('ar_SA', 'Asia/Riyadh', 'arab', SATURDAY_TO_THURSDAY, '9-12 16-21', 'SAR', 'USD'),
  SD: preset('ar_SD', 'Africa/Khartoum', 'arab', SATURDAY_TO_THURSDAY, '10-14 17-21', 'SDG', 'USD'),
  SO: preset('ar_SO', 'Africa/Mogadishu', 'arab', SATURDAY_TO_THURSDAY, '8-12 16-20', 'SOS', 'USD'),
  TN: preset('ar_TN', 'Africa/Tunis', 'latn', MONDAY_TO_SATURDAY, '9-13 15-18', 'TND', 'EUR'),
  YE: preset('ar_YE', 'Asia/Aden', 'arab', SATURDAY_TO_THURSDAY, '9-12 16-20', 'YER', 'USD'),
};

export const presetFor = (country: string | null | undefined): CountryPreset | undefined =>
  country && Object.hasOwn(COUNTRY_PRESETS, country)
    ? COUNTRY_PRESETS[country as keyof typeof COUNTRY_PRESETS]
    : undefined;

/**
 * The zone of a clinic's clocks; null where nobody but its devices knows it. The country comes first: a stored zone may
 * be that of a computer abroad on which the clinic was opened, and no screen corrects it.
 */
export const clinicTimeZone = (country: string | null | undefined, stored: string | null | undefined): string | null =>
  presetFor(country)?.timezone ?? ((country && stored) || null);
