import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { isAmong } from '#/library/data/isAmong';

/** Of each of the files that the clinic still has. */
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
