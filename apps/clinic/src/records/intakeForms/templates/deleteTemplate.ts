import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** Archives a template for good. Its versions stay, and the forms that were filled in from them. */
export const deleteTemplate = async (db: Kysely<ClinicDatabase>, { id }: { id: string }): Promise<void> => {
  const now = new Date().toISOString();
  await db.updateTable('form_templates').set({ archived_at: now, updated_at: now }).where('id', '=', id).execute();
};
