import { convertAmount, convertBetweenSyrianPounds } from '@quorvelane/domain/currencies';
import type { CurrencyRateState } from './currencyRateState';

/**
 * The value of one unit of a currency in another; null without a rate, undefined until it has loaded. Old rates count.
 */
export const conversionFactor = (from: string, to: string, state: CurrencyRateState): number | null | undefined => {
  const fixed = from === to ? 1 : convertBetweenSyrianPounds(1, from, to);
  if (fixed !== null) return fixed;
  if ('rate' in state) return convertAmount(1, from, to, state.rate);
  return state.status === 'loading' ? undefined : null;
};
