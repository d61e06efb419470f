import type { CurrencyAmount, TransactionListRow } from './TransactionListRow';

/** The amount that was handed over: a treatment priced in dollars may have been paid in pounds. */
export const amountAsPaid = ({
  amount,
  currency,
  preferred_display_currency: entered,
  other_currency_amounts,
}: TransactionListRow): CurrencyAmount =>
  other_currency_amounts.find((other) => other.currency === entered && other.amount !== null) ?? { amount, currency };
