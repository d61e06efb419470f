/*
 * Renames a document in one transaction that first checks whether the row still exists. A missing
 * row becomes an error whose text can be shown to the user.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';

export const DOCUMENT_GONE_ERROR = 'لم يُحفظ الاسم: حُذف هذا الملف في هذه الأثناء، أو لم يعد متاحًا لك.';

/** `name` is the whole name, with its extension. */
export const renamePatientDocument = (
  db: Kysely<ClinicDatabase>,
  { documentId, name }: { documentId: string; name: string },
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const stored = transaction.selectFrom('patient_documents').select('id').where('id', '=', documentId);
    // An update that matches no row succeeds silently, so without this check the new name would be
    // lost unnoticed.
    if (!(await stored.executeTakeFirst())) throw new UserFacingError(DOCUMENT_GONE_ERROR);
    await transaction
      .updateTable('patient_documents')
      .set({ name, updated_at: new Date().toISOString() })
      .where('id', '=', documentId)
      .execute();
  });
