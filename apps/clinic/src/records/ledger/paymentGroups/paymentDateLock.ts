import { kindOfPayment } from '@quorvelane/domain/paymentGroupKinds';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { PaymentKind } from './paymentAbilities';

type Payment = {
  kind: PaymentKind;
  rows: readonly TransactionListRow[];
  isEditable: boolean;
  seesEveryRow: boolean;
  isItemEditable: (row: TransactionListRow) => boolean;
};

/**
 * Why the date of a payment can't be changed; undefined if it can. A new date must apply to all rows, so the member
 * must be able to edit each.
 */
export const paymentDateLock = ({
  kind,
  rows,
  isEditable,
  seesEveryRow,
  isItemEditable,
}: Payment): string | undefined => {
  if (kindOfPayment(kind)?.isOfCredit) return 'لا يتغيّر تاريخ حركات رصيد المريض.';
  if (rows.some((row) => row.patient_archived_at)) return 'لا يتغيّر تاريخ دفعة لمريض مؤرشف.';
  if (isEditable && seesEveryRow && rows.every(isItemEditable)) return undefined;
  return 'لا يمكنك تغيير التاريخ، لأن في الدفعة بنودًا ليس لديك صلاحية تعديلها.';
};
