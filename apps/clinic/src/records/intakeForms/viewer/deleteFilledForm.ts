/*
 * Deletes one form by its id; if no row has that id, nothing happens.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

export const deleteFilledForm = async (db: Kysely<ClinicDatabase>, filledFormId: string): Promise<void> => {
  await db.deleteFrom('filled_forms').where('id', '=', filledFormId).execute();
};
