/*
 * Loads one rate matrix for the target and all source currencies, picks from it the rate of each
 * known currency into the target, and leaves the sum to computeAllWalletsTotal. The result is kept
 * while the inputs stay the same objects, so a caller should pass a stable totals array.
 */
import { isCurrency } from '@quorvelane/domain/enabledCurrencies';
import { useMemo } from 'react';
import { LOADING_RATE } from '../currencyRateState';
import { useCurrencyRateMatrix } from '../useCurrencyRateMatrix';
import { type ConvertedTotal, type CurrencyTotal, computeAllWalletsTotal } from './computeAllWalletsTotal';

type Asked = {
  organizationId: string;
  totals: readonly CurrencyTotal[];
  target: string;
  /** While false, no rates are loaded. */
  enabled: boolean;
};

/** Converts totals into one currency, at today's rates, and adds them up. */
export const useConvertCurrencyTotals = ({ organizationId, totals, target, enabled }: Asked): ConvertedTotal => {
  const sources = totals.map(({ currency }) => currency).filter(isCurrency);
  const rateOf = useCurrencyRateMatrix(organizationId, enabled ? [...new Set([target, ...sources])] : []);
  return useMemo(() => {
    // Unknown codes get no entry in rates, but their totals are still passed on below.
    const known = totals.filter(({ currency }) => isCurrency(currency));
    const rates = Object.fromEntries(
      known.map(({ currency }) => [currency, enabled ? rateOf(currency, target) : LOADING_RATE]),
    );
    return computeAllWalletsTotal({ totals, target, rates });
  }, [totals, target, enabled, rateOf]);
};
