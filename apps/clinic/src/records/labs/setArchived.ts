import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Options = { table: 'labs' | 'lab_services'; id: string; isArchived: boolean };

/**
 * Archives a lab or lab service, or restores it. Archived ones keep their records, but aren't offered for new lab work.
 */
export const setArchived = async (db: Kysely<ClinicDatabase>, { table, id, isArchived }: Options): Promise<void> => {
  const now = new Date().toISOString();
  await db
    .updateTable(table)
    .set({ archived_at: isArchived ? now : null, updated_at: now })
    .where('id', '=', id)
    .execute();
};
