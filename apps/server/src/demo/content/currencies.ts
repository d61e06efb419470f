import type { Enum } from '@quorvelane/domain/enums';

type Currency = Enum<'Currency'>;

/** From this day on, a hundred old Syrian pounds are one new pound. */
export const NEW_POUND_SINCE = '2026-01-01';

export const poundOn = (instant: string): 'SYP' | 'SYP_adjusted2026' =>
  instant.slice(0, 10) < NEW_POUND_SINCE ? 'SYP' : 'SYP_adjusted2026';

/** Nobody asks for odd amounts of pounds. */
const STEPS: Readonly<Partial<Record<Currency, number>>> = { SYP: 5000, SYP_adjusted2026: 50 };

export const makeRound = (amount: number, currency: Currency): number => {
  const step = STEPS[currency] ?? 1;
  return Math.round(amount / step) * step;
};

/** What one US dollar gives in the currencies that the demonstration clinic works with. */
export const UNITS_PER_DOLLAR = { SYP: 11_800, SYP_adjusted2026: 118, EUR: 0.86 } as const;

/** The same for all others. */
export const UNITS_ELSEWHERE: Readonly<Record<Exclude<Currency, 'USD' | keyof typeof UNITS_PER_DOLLAR>, number>> = {
  GBP: 0.75,
  AED: 3.67,
  SAR: 3.75,
  EGP: 47.5,
  JOD: 0.709,
  LBP: 89_500,
  IQD: 1310,
  ILS: 3.3,
  KWD: 0.307,
  QAR: 3.64,
  BHD: 0.376,
  OMR: 0.385,
  YER: 239,
  LYD: 5.45,
  TND: 2.95,
  DZD: 130,
  MAD: 9.2,
  MRU: 39.8,
  SDG: 600,
  SOS: 571,
  DJF: 178,
  KMF: 424,
};
