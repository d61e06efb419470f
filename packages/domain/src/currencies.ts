import type { Enum } from './enums.ts';
import type { StoredRow } from './tables.ts';

type Currency = Enum<'Currency'>;

/** Amounts are stored, compared and shown to the cent in every currency: nothing that is still owed is hidden. */
const CENTS = 2;

export const currencyFractionDigits = (_currency: string): number => CENTS;

/**
 * The one rounding of money: to the nearest value of the number as it is stored, halves away from zero.
 *
 *     roundAmount(2.5, 0) // 3
 *     roundAmount(1.005, 2) // 1, for 1.005 is stored as a little less
 */
export const roundAmount = (amount: number, decimals: number): number => {
  const size = Number(Math.abs(amount).toFixed(decimals));
  // Never -0, which would be shown with its sign.
  return amount < 0 && size !== 0 ? -size : size;
};

export const roundToCents = (amount: number): number => roundAmount(amount, CENTS);

/** The dinars and rials of a thousand parts: people write prices in them with three decimals, as in "7.500". */
export const CURRENCIES_WITH_THOUSANDTHS: readonly string[] = [
  'BHD',
  'JOD',
  'KWD',
  'LYD',
  'OMR',
  'TND',
] satisfies Currency[];

export const isZeroAtDisplayPrecision = (amount: number): boolean => roundToCents(amount) === 0;

/** The Syrian pound before 2026, and the new one that replaced a hundred of it. */
export const LEGACY_SYP = 'SYP' satisfies Currency;
export const REDENOMINATED_SYP = 'SYP_adjusted2026' satisfies Currency;
export const LEGACY_SYP_PER_REDENOMINATED_SYP = 100;
/** From here on nothing new is recorded in old pounds: the first of January 2026 in Damascus. */
export const SYP_DEPRECATION_CUTOFF = new Date('2025-12-31T21:00:00.000Z');

export const isLegacySyrianPound = (currency: string): boolean => currency === LEGACY_SYP;
export const isRedenominatedSyrianPound = (currency: string): boolean => currency === REDENOMINATED_SYP;
export const isSyrianPound = (currency: string): boolean =>
  isLegacySyrianPound(currency) || isRedenominatedSyrianPound(currency);

/** The fixed ratio of the two Syrian pounds; null for any other pair. */
export const convertBetweenSyrianPounds = (amount: number, from: string, to: string): number | null => {
  if (from === REDENOMINATED_SYP && to === LEGACY_SYP) return amount * LEGACY_SYP_PER_REDENOMINATED_SYP;
  if (from === LEGACY_SYP && to === REDENOMINATED_SYP) return amount / LEGACY_SYP_PER_REDENOMINATED_SYP;
  return null;
};

export const requiresCurrencyRateLookup = (from: string, to: string): boolean =>
  from !== to && convertBetweenSyrianPounds(1, from, to) === null;

export type CurrencyRate = {
  /** Units of the target currency for one unit of the source. */
  buy_rate: number;
  sell_rate: number;
  timestamp: Date;
};

/**
 * The first rate of a pair is stated a second time for this moment, since it stands for all days before it: a new clinic
 * enters what patients paid earlier.
 */
export const BEFORE_FIRST_RATE = new Date(0);

export type CurrencyRateRow = Pick<
  StoredRow<'currency_rates'>,
  'one_of_currency' | 'equals_x_of_currency' | 'buy_rate' | 'sell_rate' | 'timestamp'
>;

/** A rate stated in either Syrian pound serves the other. */
export const acceptedCurrencies = (currency: string): string[] =>
  isSyrianPound(currency) ? [LEGACY_SYP, REDENOMINATED_SYP] : [currency];

const states = (row: CurrencyRateRow, from: string, to: string) =>
  !!row.one_of_currency &&
  !!row.equals_x_of_currency &&
  acceptedCurrencies(from).includes(row.one_of_currency) &&
  acceptedCurrencies(to).includes(row.equals_x_of_currency);

/** The row's rate between exactly the asked currencies, whichever pound it was stated in. */
const scaled = (rate: number | null, row: CurrencyRateRow, from: string, to: string): number => {
  const perSource = convertBetweenSyrianPounds(1, from, row.one_of_currency ?? '') ?? 1;
  const perTarget = convertBetweenSyrianPounds(1, row.equals_x_of_currency ?? '', to) ?? 1;
  return Number(rate) * perSource * perTarget;
};

const inverse = (rate: number): number => (Number.isFinite(1 / rate) ? 1 / rate : 0);

const usable = (rate: CurrencyRate): CurrencyRate | null =>
  Number.isFinite(rate.buy_rate) && rate.buy_rate > 0 ? rate : null;

/**
 * The rate for a moment, out of the rows stated up to it: the newest first, the clinic's own before those of all.
 * A row that states the pair the asked way round wins over every reversed one. Null when there is no usable rate.
 */
export const pickClosestCurrencyRate = (
  candidates: readonly CurrencyRateRow[],
  { paidAt, fromCurrency: from, toCurrency: to }: { paidAt: Date; fromCurrency: string; toCurrency: string },
): CurrencyRate | null => {
  if (!requiresCurrencyRateLookup(from, to)) {
    const rate = convertBetweenSyrianPounds(1, from, to) ?? 1;
    return { buy_rate: rate, sell_rate: rate, timestamp: paidAt };
  }
  const forward = candidates.find((row) => states(row, from, to));
  if (forward) {
    return usable({
      buy_rate: scaled(forward.buy_rate, forward, from, to),
      sell_rate: scaled(forward.sell_rate, forward, from, to),
      timestamp: new Date(forward.timestamp ?? ''),
    });
  }
  const reversed = candidates.find((row) => states(row, to, from));
  return (
    (reversed &&
      usable({
        buy_rate: inverse(scaled(reversed.buy_rate, reversed, to, from)),
        sell_rate: inverse(scaled(reversed.sell_rate, reversed, to, from)),
        timestamp: new Date(reversed.timestamp ?? ''),
      })) ??
    null
  );
};

export const convertAmount = (amount: number, from: string, to: string, rate: CurrencyRate): number =>
  from === to ? amount : (convertBetweenSyrianPounds(amount, from, to) ?? amount * rate.buy_rate);
