import { requiresCurrencyRateLookup } from '@quorvelane/domain/currencies';
import { useCallback, useMemo } from 'react';
import { IDLE_RATE } from './currencyRateState';
import { buildCurrencyRateMatrixQuery } from './currencyRates';
import { type RateLookup, useRateLookup } from './useRateLookup';

/**
 * The rates of today between any two of the currencies, with one query for all.
 *
 *     const rateOf = useCurrencyRateMatrix(organizationId, ['USD', 'EUR']);
 *     rateOf('EUR', 'USD').status;
 */
export const useCurrencyRateMatrix = (organizationId: string, currencies: readonly string[]): RateLookup => {
  const codes = currencies.join();
  const query = useMemo(
    () => buildCurrencyRateMatrixQuery({ organizationId, paidAt: null, currencies: codes.split(',') }),
    [organizationId, codes],
  );
  const lookUp = useRateLookup(query, null);
  return useCallback((from, to) => (requiresCurrencyRateLookup(from, to) ? lookUp(from, to) : IDLE_RATE), [lookUp]);
};
