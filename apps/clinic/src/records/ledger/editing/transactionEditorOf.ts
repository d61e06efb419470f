import type { TransactionKind } from '@quorvelane/domain/transactionKinds';
import type { TransactionListRow } from '../list/TransactionListRow';

type Editor = 'payment' | 'expense' | 'payout';

const EDITORS: Partial<Record<TransactionKind, Editor>> = {
  paid_by_patient_to_organization: 'payment',
  paid_by_patient_as_credit: 'payment',
  patient_credit_applied_to_treatment: 'payment',
  paid_by_organization_as_expense: 'expense',
  paid_by_organization_to_organization_member: 'payout',
};

/**
 * The form in which a row is edited. Transfers between wallets are edited as a whole, and corrections of a wallet can't
 * be edited.
 */
export const transactionEditorOf = ({ kind }: Pick<TransactionListRow, 'kind'>): Editor | undefined =>
  EDITORS[kind as TransactionKind];
