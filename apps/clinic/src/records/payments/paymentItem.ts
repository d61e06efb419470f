import type { PaidCurrencies } from '../money/paymentGroups';

/** One share of a payment: what one treatment, lab work or doctor's commission gets of it. */
export type PaymentItem = PaidCurrencies & {
  /** What is paid. */
  id: string;
  /** The share in `currency`. */
  amount: number;
  /** How much of the other currency was handed over; may be absent without a conversion. */
  enteredAmount?: number;
};
