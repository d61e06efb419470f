import type { StoredRow } from '@quorvelane/domain/tables';
import { changesSince } from '../../../components/forms/changesSince';
import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';
import { withWalletKey } from '../../money/wallets/walletKeys';
import type { ExpenseValues } from './submitExpenseTransaction';

/** An expense as lists of money have it. */
export type ExpenseRow = Pick<
  StoredRow<'transactions'>,
  | 'id'
  | 'kind'
  | 'amount'
  | 'currency'
  | 'preferred_display_currency'
  | 'expense_category_id'
  | 'treatment_id'
  | 'lab_work_item_id'
  | 'notes'
  | 'due_at'
  | 'paid_at'
  | 'wallet_id'
>;

/** What the form of an expense holds. */
export type ExpenseRecord = {
  id?: string;
  amount?: AmountValue;
  currency?: string | null;
  wallet_key?: string | null;
  expense_category_id?: string | null;
  treatment_id?: string | null;
  paid_at?: string | null;
  due_at?: string | null;
  notes?: string | null;
};

/** What is only due stays so: whoever moves the day has not paid. */
export const toExpenseRecord = (row: ExpenseRow): ExpenseRecord => ({
  id: row.id,
  amount: row.amount ?? 0,
  currency: row.currency,
  wallet_key: withWalletKey(row).wallet_key,
  expense_category_id: row.expense_category_id,
  treatment_id: row.treatment_id,
  paid_at: row.paid_at,
  due_at: row.due_at,
  notes: row.notes,
});

/** Amount, currency and treatment say together what was spent, so they are written together. */
const WRITTEN_TOGETHER = [
  ['notes'],
  ['due_at'],
  ['paid_at'],
  ['wallet_key'],
  ['expense_category_id'],
  ['amount', 'currency', 'treatment_id'],
] as const;

/** What the form changes of an expense; all of it for a new one. */
export const expenseChanges = (record: ExpenseRecord, opened: ExpenseRecord): ExpenseValues => {
  const { amount, ...changes } = changesSince<ExpenseRecord>(WRITTEN_TOGETHER, opened.id ? opened : {}, record);
  return { ...changes, ...(amount !== undefined && { amount: readAmount(amount) }) };
};
