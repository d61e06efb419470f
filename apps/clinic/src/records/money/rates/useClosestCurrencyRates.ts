/*
 * Builds one query for all target currencies and looks up each of them in its rows, giving a
 * record by code. While the source currency is unknown, there is no query and each target is idle.
 */
import { useMemo } from 'react';
import { type CurrencyRateState, IDLE_RATE } from './currencyRateState';
import { buildMultiCurrencyRateCandidatesQuery } from './currencyRates';
import { useRateLookup } from './useRateLookup';

type Asked = {
  organizationId: string;
  fromCurrency: string | null | undefined;
  toCurrencies: readonly string[];
  /** The time of the payment; by default, now. */
  paidAt: string | null | undefined;
};

/** The rates from one currency into several, by currency code. The rate into itself is 1. */
export const useClosestCurrencyRates = ({
  organizationId,
  fromCurrency,
  toCurrencies,
  paidAt,
}: Asked): Readonly<Record<string, CurrencyRateState>> => {
  // The joined codes serve as the key of the memos, so callers may pass a new array on each
  // render.
  const codes = toCurrencies.join();
  // Splitting an empty text gives one empty code. The filter removes it, so that an empty list
  // gives an empty record.
  const targets = useMemo(() => codes.split(',').filter(Boolean), [codes]);
  const query = useMemo(
    () =>
      fromCurrency
        ? buildMultiCurrencyRateCandidatesQuery({
            organizationId,
            paidAt: paidAt ? new Date(paidAt) : null,
            fromCurrency,
            toCurrencies: targets,
          })
        : null,
    [organizationId, fromCurrency, targets, paidAt],
  );
  const lookUp = useRateLookup(query, paidAt);
  return useMemo(
    () => Object.fromEntries(targets.map((code) => [code, fromCurrency ? lookUp(fromCurrency, code) : IDLE_RATE])),
    [targets, fromCurrency, lookUp],
  );
};
