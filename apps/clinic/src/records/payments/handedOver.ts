import { roundToCents } from '@quorvelane/domain/currencies';
import type { StoredRow } from '@quorvelane/domain/tables';
import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';

/** A transaction as lists of money have it. */
export type PaidRow = Pick<
  StoredRow<'transactions'>,
  'kind' | 'amount' | 'currency' | 'preferred_display_currency' | 'paid_at'
> & { other_currency_amounts: readonly { currency: string | null; amount: number | null }[] };

/** Whether another currency was handed over than the row's own. Patients may pay in that way, and labs and doctors be paid. */
export const isPaidInAnotherCurrency = (row: Omit<PaidRow, 'other_currency_amounts'>): boolean =>
  walletCurrencyOf(row) !== row.currency;

/**
 * What was handed over, if that was another currency than the row's own, and the rate at which it was converted.
 * Corrections begin with it: it is what left the drawer or came into it.
 */
export const handedOverOf = ({
  amount,
  currency,
  preferred_display_currency: handedOver,
  other_currency_amounts,
  paid_at,
}: PaidRow) => {
  if (!handedOver || handedOver === currency) return undefined;
  const entered = other_currency_amounts.find((other) => other.currency === handedOver && other.amount !== null);
  if (!entered?.amount) return undefined;
  const rate = (amount ?? 0) / entered.amount;
  const timestamp = paid_at ? new Date(paid_at) : new Date();
  return {
    amount: entered.amount,
    currency: handedOver,
    rate: rate ? { buy_rate: rate, sell_rate: rate, timestamp } : null,
  };
};

/** An amount of a payment; of one that is only promised, the part of it that is still asked for. */
export const stillAskedOf = (row: { amount: number | null; asked_amount?: number | null }, whole: number): number =>
  !row.amount || !row.asked_amount || row.asked_amount === row.amount
    ? whole
    : roundToCents((whole * row.asked_amount) / row.amount);

/**
 * The currency in which money counts that the clinic pays, while a form corrects it. Where another one was handed over,
 * the form shows that one, and it can't be changed.
 */
export const countedCurrencyOf = <Currency extends string | null | undefined>(
  row: PaidRow | null | undefined,
  shown: Currency,
): string | null | Currency => (row && isPaidInAnotherCurrency(row) ? row.currency : shown);
