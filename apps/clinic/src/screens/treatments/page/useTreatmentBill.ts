import type { TreatmentPaymentState } from '#/records/money/treatmentPaymentState';
import { useTreatmentPaymentState } from '#/records/money/useTreatmentPaymentState';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import type { PageTreatment } from './pageTreatment';

type Bill = {
  /** Whether the member reads the price and all that was paid. Nobody else can tell what is left. */
  isRead: boolean;
  /** Undefined also until it is known. */
  state?: TreatmentPaymentState;
};

export const useTreatmentBill = ({ id, amount, isOwn }: Pick<PageTreatment, 'id' | 'amount' | 'isOwn'>): Bill => {
  const { bills, prices } = useTreatmentViewer();
  const isRead = isOwn ? bills.own && prices.own : bills.others && prices.others;
  const state = useTreatmentPaymentState(isRead ? id : null);
  // Without a price there is only something to tell where money was paid all the same.
  return isRead && (amount !== null || state?.state === 'overpaid') ? { isRead, state } : { isRead: false };
};
