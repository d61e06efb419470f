import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** Deletes documents, and the rows in `files` that belong to them (`fileIds`). */
export const deletePatientDocuments = (
  db: Kysely<ClinicDatabase>,
  { documentIds, fileIds }: { documentIds: readonly string[]; fileIds: readonly string[] },
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    await transaction.deleteFrom('patient_documents').where('id', 'in', documentIds).execute();
    if (fileIds.length > 0) await transaction.deleteFrom('files').where('id', 'in', fileIds).execute();
  });
