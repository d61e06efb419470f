import type { TreatmentPaymentState } from '../../../records/money/treatmentPaymentState';
import { useTreatmentPaymentState } from '../../../records/money/useTreatmentPaymentState';
import { useTreatmentViewer } from '../../../records/treatments/list/useTreatmentViewer';
import type { PageTreatment } from './pageTreatment';

type Bill = {
  /** Whether the member reads the price and all that was paid. Nobody else can tell what is left. */
  isRead: boolean;
  /** Undefined also until it is known. */
  state?: TreatmentPaymentState;
};

export const useTreatmentBill = ({ id, amount, isOwn }: Pick<PageTreatment, 'id' | 'amount' | 'isOwn'>): Bill => {
  const { bills } = useTreatmentViewer();
  const isRead = amount !== null && (isOwn ? bills.own : bills.others);
  return { isRead, state: useTreatmentPaymentState(isRead ? id : null) };
};
