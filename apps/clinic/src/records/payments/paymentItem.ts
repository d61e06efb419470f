import type { PaidCurrencies } from '../money/paymentGroups';

/** One share of a payment: what one treatment, lab work or doctor's commission gets of it. */
export type PaymentItem = PaidCurrencies & {
  /** The id of what is paid for. */
  id: string;
  /** The share in `currency`. */
  amount: number;
  /** The share in `enteredCurrency`; may be absent without a conversion. */
  enteredAmount?: number;
};
