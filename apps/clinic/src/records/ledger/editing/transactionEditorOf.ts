import { isKnownTransactionKind, type TransactionKind } from '@quorvelane/domain/transactionKinds';
import type { TransactionListRow } from '../list/TransactionListRow';

type Editor = 'payment' | 'expense' | 'payout';

/** Null where a row can't be edited by itself: transfers between wallets are edited as a whole, corrections never. */
const EDITORS: Readonly<Record<TransactionKind, Editor | null>> = {
  paid_by_patient_to_organization: 'payment',
  paid_by_patient_as_credit: 'payment',
  patient_credit_applied_to_treatment: 'payment',
  paid_by_organization_as_expense: 'expense',
  paid_by_organization_to_organization_member: 'payout',
  added_to_organization_capital: null,
  deducted_from_organization_capital: null,
  transferred_out_of_wallet: null,
  transferred_into_wallet: null,
};

/** The form in which a row is edited. */
export const transactionEditorOf = ({ kind }: Pick<TransactionListRow, 'kind'>): Editor | null =>
  isKnownTransactionKind(kind) ? EDITORS[kind] : null;
