import {
  type CurrencyRateRow,
  pickClosestCurrencyRate,
  requiresCurrencyRateLookup,
} from '@quorvelane/domain/currencies';
import { useMemo } from 'react';
import { useToday } from '#/components/dates/useToday';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { type CurrencyRateState, LOADING_RATE, MISSING_RATE } from './currencyRateState';
import { type CurrencyRatesQuery, currencyRateRowMatchesPair, isRateStale } from './currencyRates';

export type RateLookup = (fromCurrency: string, toCurrency: string) => CurrencyRateState;

const timeOf = ({ timestamp }: CurrencyRateRow) => ({ timestamp: new Date(timestamp ?? '') });

/**
 * Returns a function that looks up a rate in the query's results, as of `paidAt` or now. Its results stay the same
 * objects until a rate changes.
 */
export const useRateLookup = (query: CurrencyRatesQuery | null, paidAt: string | null | undefined): RateLookup => {
  const { data: rows, error } = useLiveQuery(query ?? skipToken, 'money:rates');
  // Renders again each day, because rates become outdated even if no new ones arrive.
  useToday();
  const at = paidAt ? new Date(paidAt) : new Date();
  const oldCount = rows?.filter((row) => isRateStale(timeOf(row), at)).length;

  // biome-ignore lint/correctness/useExhaustiveDependencies: time alone changes nothing but which rates are old
  return useMemo(() => {
    const known = new Map<string, CurrencyRateState>();
    const find: RateLookup = (fromCurrency, toCurrency) => {
      const asked = { paidAt: at, fromCurrency, toCurrency };
      const needsNone = !requiresCurrencyRateLookup(fromCurrency, toCurrency);
      if (!needsNone && error) return MISSING_RATE;
      if (!needsNone && !rows) return LOADING_RATE;
      const rate = pickClosestCurrencyRate(rows?.filter((row) => currencyRateRowMatchesPair(row, asked)) ?? [], asked);
      if (!rate) return MISSING_RATE;
      return { status: isRateStale(rate, at) ? 'stale' : 'ok', rate };
    };
    return (fromCurrency, toCurrency) => {
      const pair = `${fromCurrency} ${toCurrency}`;
      const state = known.get(pair) ?? find(fromCurrency, toCurrency);
      known.set(pair, state);
      return state;
    };
  }, [rows, error, paidAt, oldCount]);
};
