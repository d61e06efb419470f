import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';

/** How much of a treatment's price has been paid; amounts are in the treatment's currency, and not rounded. */
export type TreatmentPaymentState =
  | { state: 'unpaid'; amount: number; currency: string }
  | { state: 'partially-paid'; remaining: number; currency: string }
  | { state: 'fully-paid' }
  | { state: 'overpaid'; excess: number; currency: string };

type Bill = { amount?: number | null; remainingAmount?: number | null; currency?: string | null };

/** Amounts that are displayed as 0.00 count as zero. */
export const getTreatmentPaymentState = ({ amount, remainingAmount, currency }: Bill): TreatmentPaymentState => {
  const price = amount ?? 0;
  const remaining = remainingAmount ?? 0;
  const shared = { currency: currency ?? '' };
  if (hasPositiveAmount(-remaining)) return { state: 'overpaid', excess: -remaining, ...shared };
  if (!hasPositiveAmount(price) || !hasPositiveAmount(remaining)) return { state: 'fully-paid' };
  if (hasPositiveAmount(price - remaining)) return { state: 'partially-paid', remaining, ...shared };
  return { state: 'unpaid', amount: price, ...shared };
};

/** Whether anything counts as paid. */
export const hasReceivedPayments = ({ amount, remainingAmount }: Omit<Bill, 'currency'>): boolean =>
  hasPositiveAmount((amount ?? 0) - (remainingAmount ?? 0));

/** Whether nothing is left to pay; false while that is unknown. */
export const isSettled = (state: TreatmentPaymentState | null | undefined): boolean =>
  state?.state === 'fully-paid' || state?.state === 'overpaid';
