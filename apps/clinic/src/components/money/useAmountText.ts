import { useCallback } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCurrencyFormatters } from './currencyOptions';

/** Keeps a number and its currency on one line. */
const SPACE = '\u00A0';

/** An amount within a sentence, as "1,200 دولار". */
export const useAmountText = () => {
  const { amountFormatter } = useLocale();
  const { formatCurrencyNarrow } = useCurrencyFormatters();
  return useCallback(
    ({ amount, currency }: { amount: number; currency: string }) =>
      `${amountFormatter.format(amount)}${SPACE}${formatCurrencyNarrow(currency)}`,
    [amountFormatter, formatCurrencyNarrow],
  );
};
