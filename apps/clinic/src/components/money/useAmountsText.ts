import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { useCallback } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useAmountText } from './useAmountText';

type Amount = { amount: number | null; currency: string | null };

/** Amounts in several currencies within a sentence, as "60 دولار و1,200 ليرة"; empty if all are zero or less. */
export const useAmountsText = () => {
  const { listFormatterOf } = useLocale();
  const amountText = useAmountText();
  return useCallback(
    (amounts: readonly Amount[]) => {
      const texts = amounts.flatMap(({ amount, currency }) =>
        amount && hasPositiveAmount(amount) ? [amountText({ amount, currency: currency ?? '' })] : [],
      );
      return listFormatterOf('conjunction').format(texts);
    },
    [listFormatterOf, amountText],
  );
};
