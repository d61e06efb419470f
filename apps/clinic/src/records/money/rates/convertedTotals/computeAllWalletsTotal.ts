import { convertAmount, isZeroAtDisplayPrecision, requiresCurrencyRateLookup } from '@quorvelane/domain/currencies';
import type { CurrencyRateState } from '../currencyRateState';

export type CurrencyTotal = { currency: string; total: number };

/**
 * The converted total, with the numbers of rates that are missing, stale or still loading. Totals of zero need no rate,
 * and are not counted.
 */
export type ConvertedTotal = {
  total: number;
  missingConversions: number;
  staleConversions: number;
  pendingConversions: number;
};

type Given = {
  totals: readonly CurrencyTotal[];
  target: string;
  /** The rate from each currency into the target currency; undefined if there is none. */
  rates: Readonly<Partial<Record<string, CurrencyRateState>>>;
};

const NEUTRAL_RATE = { buy_rate: 1, sell_rate: 1, timestamp: new Date(0) };

/** Adds up totals of several currencies in one, and counts the rates that are missing, stale or still loading. */
export const computeAllWalletsTotal = ({ totals, target, rates }: Given): ConvertedTotal => {
  const sum: ConvertedTotal = { total: 0, missingConversions: 0, staleConversions: 0, pendingConversions: 0 };
  for (const { currency, total } of totals) {
    const state = rates[currency];
    const counted = isZeroAtDisplayPrecision(total) ? 0 : 1;
    if (!requiresCurrencyRateLookup(currency, target)) {
      sum.total += convertAmount(total, currency, target, NEUTRAL_RATE);
    } else if (state && 'rate' in state) {
      sum.total += convertAmount(total, currency, target, state.rate);
      if (state.status === 'stale') sum.staleConversions += counted;
    } else if (!state || state.status === 'missing') {
      sum.missingConversions += counted;
    } else {
      sum.pendingConversions += counted;
    }
  }
  return sum;
};
