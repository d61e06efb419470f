import { useMemo } from 'react';
import { type CurrencyRateState, IDLE_RATE } from './currencyRateState';
import { buildClosestCurrencyRateCandidatesQuery } from './currencyRates';
import { useRateLookup } from './useRateLookup';

type Asked = {
  organizationId: string;
  fromCurrency: string | null | undefined;
  toCurrency: string | null | undefined;
  /** The time of the payment; by default, now. */
  paidAt: string | null | undefined;
};

/** The rate between two currencies at a given time. It updates when new rates arrive. */
export const useClosestCurrencyRate = ({
  organizationId,
  fromCurrency,
  toCurrency,
  paidAt,
}: Asked): CurrencyRateState => {
  const query = useMemo(
    () =>
      fromCurrency && toCurrency
        ? buildClosestCurrencyRateCandidatesQuery({
            organizationId,
            paidAt: paidAt ? new Date(paidAt) : null,
            fromCurrency,
            toCurrency,
          })
        : null,
    [organizationId, fromCurrency, toCurrency, paidAt],
  );
  const lookUp = useRateLookup(query, paidAt);
  return fromCurrency && toCurrency && fromCurrency !== toCurrency ? lookUp(fromCurrency, toCurrency) : IDLE_RATE;
};
