import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Options = { categoryId: string; name: string };

export const submitUpdateLabServiceCategory = async (
  db: Kysely<ClinicDatabase>,
  { categoryId, name }: Options,
): Promise<void> => {
  await db
    .updateTable('lab_service_categories')
    .set({ name: name.trim(), updated_at: new Date().toISOString() })
    .where('id', '=', categoryId)
    .execute();
};
