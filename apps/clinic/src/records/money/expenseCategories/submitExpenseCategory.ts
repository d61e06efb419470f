/*
 * Inserts a new expense category and returns it with its id, so that callers can select it without
 * reading it back. `CATEGORY_COLUMNS` says how each edited value is stored.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { storedText } from '#/utils/storedText';

/** The columns that the form edits. */
const CATEGORY_COLUMNS = {
  name: (name: string) => name,
  hex_color: storedText,
} satisfies EditedColumns<'expense_categories'>;

export type ExpenseCategoryValues = Required<ColumnValues<typeof CATEGORY_COLUMNS>>;

/** Adds a category of expenses. Two may have the same name. */
export const submitExpenseCategory = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, ...values }: ExpenseCategoryValues & { organizationId: string },
) => {
  const id = createId();
  // One instant serves both timestamps, so a new row has equal ones.
  const now = new Date().toISOString();
  await db
    .insertInto('expense_categories')
    .values({
      id,
      ...storedColumns(CATEGORY_COLUMNS, values),
      organization_id: organizationId,
      created_at: now,
      updated_at: now,
    })
    .execute();
  // These are the values as entered, not as converted for storage.
  return { ...values, id };
};
