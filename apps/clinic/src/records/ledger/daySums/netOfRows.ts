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
 * The net total of rows in one currency, computed as in the headings of days unless other kinds are counted. `missing`
 * counts the rows whose value in it is unknown.
 */
export const netOfRows = (rows: readonly Row[], displayCurrency: string, isCounted = isSummedKind) => {
  const counted = rows
    .filter(({ kind, amount, paid_at }) => paid_at && amount !== null && isCounted(kind))
    .map((row) => ({
      amount: amountIn(row, displayCurrency),
      sign: isOfKind(NEGATIVE_AMOUNT_KINDS, row.kind) ? -1 : 1,
    }));
  return {
    total: roundToCents(counted.reduce((sum, { amount, sign }) => sum + sign * (amount ?? 0), 0)),
    missing: counted.filter(({ amount }) => amount === null).length,
  };
};
