import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { UploadIntent } from './createReflectCoalescer';

const COLUMNS = ['upload_status', 'upload_error', 'num_retries'] as const;
type Standing = Pick<ClinicDatabase['files'], (typeof COLUMNS)[number]>;

/** Whether the row has to change. A file that has arrived, perhaps from another device, stays "succeeded". */
const isNews = (row: Standing | undefined, { status, error, numRetries }: UploadIntent) =>
  row !== undefined &&
  (row.upload_status !== 'succeeded' || status === 'succeeded') &&
  (row.upload_status !== status || (row.upload_error ?? null) !== error || row.num_retries !== numRetries);

/** Writes an upload's status to its file and to the documents that show it, where it differs. */
export const writeReflectedStatus = async (db: Kysely<ClinicDatabase>, fileId: string, intent: UploadIntent) => {
  const [file, document] = await Promise.all([
    db.selectFrom('files').select(COLUMNS).where('id', '=', fileId).executeTakeFirst(),
    db.selectFrom('patient_documents').select(COLUMNS).where('file_id', '=', fileId).executeTakeFirst(),
  ]);
  const [isFileBehind, isDocumentBehind] = [isNews(file, intent), isNews(document, intent)];
  if (!isFileBehind && !isDocumentBehind) return;
  const standing = {
    upload_status: intent.status,
    upload_error: intent.error,
    num_retries: intent.numRetries,
    updated_at: new Date().toISOString(),
  };
  await db.transaction().execute(async (tx) => {
    if (isFileBehind) await tx.updateTable('files').set(standing).where('id', '=', fileId).execute();
    if (isDocumentBehind)
      await tx.updateTable('patient_documents').set(standing).where('file_id', '=', fileId).execute();
  });
};
