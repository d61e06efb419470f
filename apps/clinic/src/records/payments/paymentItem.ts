/** One share of a payment: what one treatment, lab work or doctor's commission gets of it. */
export type PaymentItem = {
  /** What is paid. */
  id: string;
  /** The share in `currency`, that of the thing paid. */
  amount: number;
  currency: string;
  /** The currency in which the money was handed over, and how much of it; both may be absent without a conversion. */
  enteredCurrency?: string;
  enteredAmount?: number;
};
