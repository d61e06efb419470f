import type { TreatmentPaymentState } from '#/records/money/treatmentPaymentState';
import { useTreatmentPaymentState } from '#/records/money/useTreatmentPaymentState';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import type { PageTreatment } from './pageTreatment';

type Bill = {
  /**
   * Whether the member can know what is left to pay: that takes the price and all payments. False also for a treatment
   * without a price, unless money was paid for it.
   */
  isRead: boolean;
  /** Undefined also while it is being read. */
  state?: TreatmentPaymentState;
};

export const useTreatmentBill = ({ id, amount, isOwn }: Pick<PageTreatment, 'id' | 'amount' | 'isOwn'>): Bill => {
  const { bills, prices } = useTreatmentViewer();
  const isRead = isOwn ? bills.own && prices.own : bills.others && prices.others;
  const state = useTreatmentPaymentState(isRead ? id : null);
  // A treatment without a price only has a state where money was paid for it nevertheless.
  return isRead && (amount !== null || state?.state === 'overpaid') ? { isRead, state } : { isRead: false };
};
