import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import { ALL_CURRENCIES } from '@quorvelane/domain/enabledCurrencies';
import type { Enum } from '@quorvelane/domain/enums';

type Currency = Enum<'Currency'>;

/** What one US dollar gives, about which the rates of the days move. */
const UNITS_PER_DOLLAR: Readonly<Record<Exclude<Currency, 'SYP'>, number>> = {
  USD: 1,
  EUR: 0.86,
  GBP: 0.75,
  SYP_adjusted2026: 118,
  AED: 3.6725,
  SAR: 3.75,
  EGP: 47.5,
  JOD: 0.709,
  LBP: 89_500,
  IQD: 1310,
  ILS: 3.3,
  KWD: 0.307,
  QAR: 3.64,
  BHD: 0.376,
  OMR: 0.3845,
  YER: 239,
  LYD: 5.45,
  TND: 2.95,
  DZD: 130,
  MAD: 9.2,
  MRU: 39.8,
  SDG: 600,
  SOS: 571,
  DJF: 177.7,
  KMF: 424,
};

/** Their central banks hold them to the dollar. */
const FIXED: readonly Currency[] = ['USD', 'AED', 'SAR', 'JOD', 'LBP', 'QAR', 'BHD', 'OMR', 'DJF'];

/** Clinics near a border take these too. */
const TAKEN_TOGETHER: readonly (readonly Currency[])[] = [
  ['USD', 'SYP_adjusted2026', 'EUR'],
  ['USD', 'GBP'],
];

export type Pair = readonly [one: Currency, other: Currency];

const pairsAmong = (currencies: readonly Currency[]): Pair[] => {
  // A pair is always stated the same way round: one that was turned would win over newer ones.
  const sorted = ALL_CURRENCIES.filter((currency) => currencies.includes(currency));
  return sorted.flatMap((one, index) => sorted.slice(index + 1).map((other): Pair => [one, other]));
};

/** What the clinics of the region take side by side. */
export const STATED_PAIRS: readonly Pair[] = [
  ...new Map(
    [...Object.values(COUNTRY_PRESETS).map(({ currencies }) => currencies), ...TAKEN_TOGETHER]
      .flatMap(pairsAmong)
      .map((pair) => [pair.join(), pair]),
  ).values(),
];

const wave = (day: number, length: number, phase: number) => Math.sin((2 * Math.PI * day) / length + phase);

const unitsOn = (currency: Currency, day: number): number => {
  const usual = UNITS_PER_DOLLAR[currency as keyof typeof UNITS_PER_DOLLAR];
  if (FIXED.includes(currency)) return usual;
  const phase = ALL_CURRENCIES.indexOf(currency);
  return usual * (1 + 0.006 * wave(day, 151, phase) + 0.0015 * wave(day, 17, 2 * phase));
};

/**
 * The exchange rate of a pair on a day, counted from 1970. It is calculated without a network, and is the same on every
 * server.
 */
export const rateOn = ([one, other]: Pair, day: number): number =>
  Number((unitsOn(other, day) / unitsOn(one, day)).toPrecision(6));
