/*
 * Renames one category, in the clinic's table unless the caller passes the lab one. A rename also
 * stamps updated_at; an id without a row changes nothing.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { CategoryTable } from '../form/pendingCategory';

type Options = { table?: CategoryTable; categoryId: string; name: string };

export const submitUpdateCategory = async (
  db: Kysely<ClinicDatabase>,
  { table = 'treatment_type_categories', categoryId, name }: Options,
): Promise<void> => {
  await db
    .updateTable(table)
    .set({ name: name.trim(), updated_at: new Date().toISOString() })
    .where('id', '=', categoryId)
    .execute();
};
