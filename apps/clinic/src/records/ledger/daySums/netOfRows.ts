import { convertBetweenSyrianPounds, roundToCents } from '@quorvelane/domain/currencies';
import { isOfKind, NEGATIVE_AMOUNT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { TransactionListRow } from '../list/TransactionListRow';
import { isSummedKind } from './sumsOfDays';

type Row = Pick<TransactionListRow, 'kind' | 'amount' | 'currency' | 'paid_at' | 'other_currency_amounts'>;

const amountIn = ({ amount, currency, other_currency_amounts }: Row, wanted: string): number | null => {
  if (currency === wanted) return amount;
  const recorded = other_currency_amounts.find((other) => other.currency === wanted)?.amount;
  return recorded ?? convertBetweenSyrianPounds(amount ?? 0, currency ?? '', wanted);
};

/**
 * Adds up rows to their net total in one currency, computed as in the headings of days unless other kinds are counted.
 * `missing` counts the rows whose value in it is unknown.
 */
export const netOfRows = (displayCurrency: string, isCounted = isSummedKind) => {
  let [total, missing] = [0, 0];
  return {
    add: (row: Row) => {
      if (!row.paid_at || row.amount === null || !isCounted(row.kind)) return;
      const amount = amountIn(row, displayCurrency);
      if (amount === null) missing += 1;
      else total += isOfKind(NEGATIVE_AMOUNT_KINDS, row.kind) ? -amount : amount;
    },
    read: () => ({ total: roundToCents(total), missing }),
  };
};
