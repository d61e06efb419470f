import { stillAskedOf } from '#/records/payments/handedOver';
import type { CurrencyAmount, TransactionListRow } from './TransactionListRow';

/** The amount that was handed over: a treatment priced in dollars may have been paid in pounds. */
export const amountAsPaid = (row: TransactionListRow): CurrencyAmount => {
  const { amount, currency, preferred_display_currency: entered, other_currency_amounts } = row;
  const whole = other_currency_amounts.find((other) => other.currency === entered && other.amount !== null);
  const paid = whole ?? { amount, currency };
  return paid.amount ? { ...paid, amount: stillAskedOf(row, paid.amount) } : paid;
};
