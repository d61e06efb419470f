import type { StoredRow } from '@quorvelane/domain/tables';
import { changesSince } from '#/components/forms/changesSince';
import { type ColumnValues, type Complete, storedColumns } from '#/library/data/storedColumns';
import { withWalletKey } from '#/records/money/wallets/walletKeys';
import { handedOverOf, type PaidRow } from '../handedOver';
import { EXPENSE_COLUMNS, type ExpenseValues } from './submitExpenseTransaction';

/** An expense as lists of money have it. */
export type ExpenseRow = PaidRow &
  Pick<
    StoredRow<'transactions'>,
    'id' | 'expense_category_id' | 'treatment_id' | 'lab_work_item_id' | 'notes' | 'due_at' | 'wallet_id'
  >;

/** The values of the expense form. */
export type ExpenseRecord = ColumnValues<typeof EXPENSE_COLUMNS> & { id?: string; wallet_key?: string | null };

/**
 * The form's values for a stored expense: a lab's money as it was handed over. `paid_at` is not filled in: correcting an
 * unpaid expense must not mark it as paid.
 */
export const toExpenseRecord = (row: ExpenseRow): Complete<ExpenseRecord> => {
  const { amount, currency } = handedOverOf(row) ?? row;
  return {
    id: row.id,
    amount: amount ?? 0,
    currency,
    wallet_key: withWalletKey(row).wallet_key,
    expense_category_id: row.expense_category_id,
    treatment_id: row.treatment_id,
    paid_at: row.paid_at,
    due_at: row.due_at,
    notes: row.notes,
  };
};

/** The values that the form has changed; all of them for a new expense. */
export const expenseChanges = (record: ExpenseRecord, opened: ExpenseRecord): ExpenseValues => {
  const written = (values: ExpenseRecord): ExpenseValues => ({
    ...storedColumns(EXPENSE_COLUMNS, values),
    wallet_key: values.wallet_key,
  });
  return changesSince(opened.id ? written(opened) : {}, written(record), [
    // Saved together if one of them has changed: only all three say what was spent.
    ['amount', 'currency', 'treatment_id'],
  ]);
};
