import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** Its services stay, without a category: the server takes it from them, also where this device may not change them. */
export const deleteCategory = async (db: Kysely<ClinicDatabase>, categoryId: string): Promise<void> => {
  await db.deleteFrom('treatment_type_categories').where('id', '=', categoryId).execute();
};
