import type { TransactionListRow } from '../list/TransactionListRow';
import type { PaymentKind } from './paymentAbilities';

/** These payments only move money that was received earlier, and each of their rows has its own date. */
const CREDIT_KINDS: ReadonlySet<PaymentKind> = new Set<PaymentKind>(['credit_settlement', 'credit_conversion']);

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
  if (CREDIT_KINDS.has(kind)) return 'لا يتغيّر تاريخ حركات رصيد المريض.';
  if (rows.some((row) => row.patient_archived_at)) return 'لا يتغيّر تاريخ دفعة لمريض مؤرشف.';
  if (isEditable && seesEveryRow && rows.every(isItemEditable)) return undefined;
  return 'لا يمكنك تغيير التاريخ، لأن في الدفعة بنودًا ليس لديك صلاحية تعديلها.';
};
