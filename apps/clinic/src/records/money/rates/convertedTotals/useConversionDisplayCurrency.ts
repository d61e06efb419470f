/*
 * Keeps the chosen code in a user setting and matches it to the clinic's currencies on reading.
 * The setting itself is not corrected, so the stored code can differ from the one returned.
 */
import { useValue } from '@legendapp/state/react';
import { useCallback } from 'react';
import { userSetting$ } from '#/library/storage/userSetting';
import { useNormalizedViewCurrency } from './viewCurrencies';

export const walletsOptions = { selectedCurrency: userSetting$('transactions.totals.selectedCurrency', 'USD') };

/** The currency in which the user sees converted totals, and its setter. */
export const useConversionDisplayCurrency = () => {
  const currency = useNormalizedViewCurrency(useValue(walletsOptions.selectedCurrency));
  const choose = useCallback((code: string) => walletsOptions.selectedCurrency.set(code), []);
  return [currency, choose] as const;
};
