import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';

/** Of each of the files that the clinic still has. */
export const readUploadStatuses = async (
  db: Kysely<ClinicDatabase>,
  fileIds: readonly string[],
): Promise<ReadonlyMap<string, string | null>> => {
  const rows = await db
    .selectFrom('files')
    .select(['id', 'upload_status'])
    // Bound one by one, a device with many photos would have more than the database takes.
    .where(sql<boolean>`id in (select value from json_each(${JSON.stringify(fileIds)}))`)
    .where('deleted_at', 'is', null)
    .execute();
  return new Map(rows.map(({ id, upload_status }) => [id, upload_status]));
};
