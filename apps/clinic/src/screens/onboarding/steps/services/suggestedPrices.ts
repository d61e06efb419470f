import type { Enum } from '@quorvelane/domain/enums';

type Price = { amount: number; currency: Enum<'Currency'> };

/** Prices in Damascus, in US dollars. Those of other countries are derived from them, by much the same proportions. */
const DAMASCUS = {
  cleaning: 15,
  fluoride: 10,
  composite: 20,
  amalgam: 12,
  inlay: 60,
  rct: 50,
  'simple-extraction': 10,
  'surgical-extraction': 40,
  implant: 350,
  'pfm-crown': 45,
  'zirconia-crown': 90,
  bridge: 135,
  'full-denture': 180,
  'partial-denture': 90,
  whitening: 80,
  veneer: 120,
  braces: 500,
  aligners: 1000,
  'primary-filling': 12,
  ssc: 25,
  'primary-extraction': 6,
  'space-maintainer': 35,
};

/** The local price for each of those dollars. Countries whose money changes from month to month are left out. */
const LEVELS: Partial<Record<Enum<'country_code'>, readonly [number, Price['currency']]>> = {
  SY: [115, 'SYP_adjusted2026'],
  AE: [16, 'AED'],
  BH: [1, 'BHD'],
  DZ: [200, 'DZD'],
  EG: [40, 'EGP'],
  IQ: [1500, 'IQD'],
  JO: [1.1, 'JOD'],
  KW: [1.2, 'KWD'],
  LB: [2.2, 'USD'],
  LY: [5, 'LYD'],
  MA: [20, 'MAD'],
  OM: [1, 'OMR'],
  PS: [8, 'ILS'],
  QA: [13, 'QAR'],
  SA: [12, 'SAR'],
  TN: [4, 'TND'],
};

/** 1725 becomes 1500, and 40250 becomes 40000: half of the first digit's place is the smallest step. */
const toRoundSum = (amount: number) => {
  const step = 10 ** Math.floor(Math.log10(amount)) / 2;
  return Math.round(amount / step) * step;
};

/** By country and service. */
export const SUGGESTED_PRICES: Readonly<Record<string, Readonly<Record<string, Price>>>> = Object.fromEntries(
  Object.entries(LEVELS).map(([country, [level, currency]]) => [
    country,
    Object.fromEntries(
      Object.entries(DAMASCUS).map(([service, price]) => [service, { amount: toRoundSum(price * level), currency }]),
    ),
  ]),
);
