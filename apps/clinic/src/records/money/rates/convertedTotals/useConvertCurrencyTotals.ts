import { isCurrency } from '@quorvelane/domain/enabledCurrencies';
import { useMemo } from 'react';
import { LOADING_RATE } from '../currencyRateState';
import { useCurrencyRateMatrix } from '../useCurrencyRateMatrix';
import { type ConvertedTotal, type CurrencyTotal, computeAllWalletsTotal } from './computeAllWalletsTotal';

type Asked = {
  organizationId: string;
  totals: readonly CurrencyTotal[];
  target: string;
  /** While it is false, what needs a rate waits. */
  enabled: boolean;
};

/** The totals in one currency, at the rates of today. */
export const useConvertCurrencyTotals = ({ organizationId, totals, target, enabled }: Asked): ConvertedTotal => {
  const sources = totals.map(({ currency }) => currency).filter(isCurrency);
  const rateOf = useCurrencyRateMatrix(organizationId, enabled ? [...new Set([target, ...sources])] : []);
  return useMemo(() => {
    const known = totals.filter(({ currency }) => isCurrency(currency));
    const rates = Object.fromEntries(
      known.map(({ currency }) => [currency, enabled ? rateOf(currency, target) : LOADING_RATE]),
    );
    return computeAllWalletsTotal({ totals, target, rates });
  }, [totals, target, enabled, rateOf]);
};
