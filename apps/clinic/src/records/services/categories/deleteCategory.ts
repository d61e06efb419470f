import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/**
 * The category's services stay, without a category. The server removes it from them, also from those that this member
 * may not edit.
 */
export const deleteCategory = async (db: Kysely<ClinicDatabase>, categoryId: string): Promise<void> => {
  await db.deleteFrom('treatment_type_categories').where('id', '=', categoryId).execute();
};
