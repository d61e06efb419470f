import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { isAmong } from '#/library/data/isAmong';

/** The upload statuses by file id. Files that the clinic doesn't have any more are missing. */
export const readUploadStatuses = async (
  db: Kysely<ClinicDatabase>,
  fileIds: readonly string[],
): Promise<ReadonlyMap<string, string | null>> => {
  const rows = await db
    .selectFrom('files')
    .select(['id', 'upload_status'])
    .where(isAmong('id', fileIds))
    .where('deleted_at', 'is', null)
    .execute();
  return new Map(rows.map(({ id, upload_status }) => [id, upload_status]));
};
