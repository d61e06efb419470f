/*
 * Decides by which rule the prayer times of a country are found. A country with a published
 * timetable gets "timetable"; for the others its code leads to a number, the number to a method
 * id, and the id to a function that makes the parameters for adhan. The tables are built once on
 * loading, so the timetable countries must be known by then.
 */
import { CalculationMethod, CalculationParameters } from 'adhan';
import { TIMETABLE_COUNTRIES } from './timetables.ts';

/**
 * Returns a function, so that each calculation gets parameters of its own. The caller changes
 * them, for instance for isha in Ramadan, and a shared object would carry that into other days.
 */
const byAngles =
  (fajr: number, isha: number, adjustments: Partial<CalculationParameters['adjustments']> = {}) =>
  () => {
    const parameters = new CalculationParameters('Other', fajr, isha);
    // These minutes belong to the method and stay apart from `adjustments`, which the caller sets.
    // Prayers that aren't named keep their default.
    Object.assign(parameters.methodAdjustments, adjustments);
    return parameters;
  };

/** How the authorities that people follow calculate the times. */
export const CALCULATION_METHODS = {
  karachi: CalculationMethod.Karachi,
  northAmerica: CalculationMethod.NorthAmerica,
  muslimWorldLeague: CalculationMethod.MuslimWorldLeague,
  ummAlQura: CalculationMethod.UmmAlQura,
  egyptian: CalculationMethod.Egyptian,
  tehran: CalculationMethod.Tehran,
  kuwait: CalculationMethod.Kuwait,
  qatar: CalculationMethod.Qatar,
  singapore: CalculationMethod.Singapore,
  turkey: CalculationMethod.Turkey,
  dubai: CalculationMethod.Dubai,
  tunisia: byAngles(18, 18, { dhuhr: 1 }),
  algeria: byAngles(18, 17, { dhuhr: 1 }),
  morocco: byAngles(19, 17, { dhuhr: 5, maghrib: 5 }),
  jordan: byAngles(18, 18, { dhuhr: 1, maghrib: 5 }),
} satisfies Record<string, () => CalculationParameters>;

type CalculationMethodId = keyof typeof CALCULATION_METHODS;
/** "timetable": what the country publishes for each day. */
export type MethodId = CalculationMethodId | 'timetable';

export const METHOD_IDS = [...Object.keys(CALCULATION_METHODS), 'timetable'] as readonly MethodId[];

/**
 * Searches the list and not the object, so "toString" is refused.
 */
export const isMethodId = (value: unknown): value is MethodId => (METHOD_IDS as readonly unknown[]).includes(value);

export const isTimetableMethod = (method: MethodId): method is 'timetable' => method === 'timetable';

/** The numbers under which prayer-time applications know the methods. */
export const APP_METHOD_NUMBERS: Readonly<Record<CalculationMethodId, number>> = {
  karachi: 1,
  northAmerica: 2,
  muslimWorldLeague: 3,
  ummAlQura: 4,
  egyptian: 5,
  tehran: 7,
  kuwait: 9,
  qatar: 10,
  singapore: 11,
  turkey: 13,
  dubai: 16,
  tunisia: 18,
  algeria: 19,
  morocco: 21,
  jordan: 23,
};

export const DEFAULT_APP_METHOD_NUMBER = APP_METHOD_NUMBERS.muslimWorldLeague;

/**
 * Codes are in capitals with exactly one space between them, as they are split there. If a code
 * stood under two methods, the later one would win.
 */
const countriesOf: Partial<Record<CalculationMethodId, string>> = {
  egyptian: 'SY LB IQ PS EG SD LY DJ SO KM MR',
  ummAlQura: 'SA YE BH',
  karachi: 'OM PK IN BD AF',
  jordan: 'JO',
  dubai: 'AE',
  kuwait: 'KW',
  qatar: 'QA',
  tunisia: 'TN',
  algeria: 'DZ',
  morocco: 'MA',
  turkey: 'TR',
  tehran: 'IR',
  northAmerica: 'US CA',
  singapore: 'SG MY ID BN',
};

/** What people in a country follow, by its code; elsewhere it is the default. */
export const COUNTRY_APP_METHOD_NUMBERS: Readonly<Record<string, number>> = Object.fromEntries(
  Object.entries(countriesOf).flatMap(([method, countries]) =>
    countries.split(' ').map((country) => [country, APP_METHOD_NUMBERS[method as CalculationMethodId]]),
  ),
);

export const appNumberForMethod = (method: MethodId): number | undefined =>
  isTimetableMethod(method) ? undefined : APP_METHOD_NUMBERS[method];

/**
 * The numbers must differ, since the first match is taken. An unknown number gives the default
 * method.
 */
export const methodForAppNumber = (number: number): CalculationMethodId =>
  (Object.keys(APP_METHOD_NUMBERS) as CalculationMethodId[]).find((id) => APP_METHOD_NUMBERS[id] === number) ??
  'muslimWorldLeague';

/**
 * The timetable comes first, even for a country listed above. "SY" leads to 5 and `egyptian`; "DE"
 * isn't listed, so it gets 3 and `muslimWorldLeague`.
 */
export const methodForCountry = (country: string): MethodId =>
  TIMETABLE_COUNTRIES.includes(country)
    ? 'timetable'
    : methodForAppNumber(COUNTRY_APP_METHOD_NUMBERS[country] ?? DEFAULT_APP_METHOD_NUMBER);
