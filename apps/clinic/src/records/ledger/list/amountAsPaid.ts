import { roundToCents } from '@quorvelane/domain/currencies';
import type { CurrencyAmount, TransactionListRow } from './TransactionListRow';

/**
 * The amount that was handed over: a treatment priced in dollars may have been paid in pounds. Of a promise, it is what is
 * still asked for.
 */
export const amountAsPaid = ({
  amount,
  currency,
  preferred_display_currency: entered,
  other_currency_amounts,
  asked_amount: asked,
}: TransactionListRow): CurrencyAmount => {
  const whole = other_currency_amounts.find((other) => other.currency === entered && other.amount !== null);
  const paid = whole ?? { amount, currency };
  if (!paid.amount || !amount || !asked || asked === amount) return paid;
  return { ...paid, amount: roundToCents((paid.amount * asked) / amount) };
};
