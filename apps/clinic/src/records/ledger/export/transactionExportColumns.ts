import { roundToCents } from '@quorvelane/domain/currencies';
import { isKnownTransactionKind, NEGATIVE_AMOUNT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { ExportConfig } from '../../../library/export/ExportConfig';
import type { TransactionListRow } from '../list/TransactionListRow';

type Row = Pick<TransactionListRow, 'treatment_type_name' | 'paid_at' | 'due_at' | 'notes' | 'group_notes'>;

/** What all lists of money write of each row into their files. */
export const TRANSACTION_EXPORT_COLUMNS = {
  treatment_type_name: {
    header: 'نوع المعالجة',
    accessor: ({ treatment_type_name }) => treatment_type_name ?? '',
    width: 20,
  },
  paid_at: { header: 'تاريخ الدفع', type: 'date', accessor: ({ paid_at }) => paid_at, width: 12 },
  due_at: { header: 'تاريخ الوجوب', type: 'date', accessor: ({ due_at }) => due_at, width: 12 },
  notes: { header: 'ملاحظات', accessor: ({ notes }) => notes ?? '', width: 30 },
  group_notes: { header: 'ملاحظة الدفعة', accessor: ({ group_notes }) => group_notes ?? '', width: 30 },
} satisfies ExportConfig<Row>['columns'];

/** Amounts are stored without a sign; whoever adds up a column needs it. A wallet's correction is off by a hair. */
export const signedAmount = (kind: string | null, amount: number | null) =>
  amount && roundToCents(isKnownTransactionKind(kind) && NEGATIVE_AMOUNT_KINDS.includes(kind) ? -amount : amount);
