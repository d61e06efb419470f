import type { TransactionListRow } from '../list/TransactionListRow';
import type { PaymentKind } from './paymentAbilities';

/** They move money that came earlier, and each row has its own date in the patient's credit. */
const CREDIT_KINDS: ReadonlySet<PaymentKind> = new Set<PaymentKind>(['credit_settlement', 'credit_conversion']);

type Payment = {
  kind: PaymentKind;
  rows: readonly TransactionListRow[];
  isEditable: boolean;
  seesEveryRow: boolean;
  isItemEditable: (row: TransactionListRow) => boolean;
};

/** Why the date of a payment can't be changed: it is that of all its rows, or of none. */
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
