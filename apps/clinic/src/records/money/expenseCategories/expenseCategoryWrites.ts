/*
 * Writes expense categories to the database. Saving hands the row to the helper shared by
 * catalogue tables, and deleting removes the single row with the given id, without checking its
 * organization.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type CatalogueRow, saveCatalogueRow } from '#/library/data/saveCatalogueRow';

type Db = Kysely<ClinicDatabase>;

export const saveExpenseCategory = (db: Db, category: CatalogueRow) =>
  saveCatalogueRow(db, 'expense_categories', category);

/** The category's expenses stay, without a category. */
export const deleteExpenseCategory = async (db: Db, { categoryId }: { categoryId: string }) => {
  await db.deleteFrom('expense_categories').where('id', '=', categoryId).execute();
};
