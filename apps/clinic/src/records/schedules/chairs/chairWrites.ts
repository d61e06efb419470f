/*
 * Writes chairs to the clinic database: creating or editing goes through the shared catalogue
 * save, while archiving is an update of its own that keeps the row.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type CatalogueRow, saveCatalogueRow } from '#/library/data/saveCatalogueRow';

type Db = Kysely<ClinicDatabase>;

export const saveChair = (db: Db, chair: CatalogueRow) => saveCatalogueRow(db, 'chairs', chair);

/** An archived chair is no longer offered, but its appointments keep it. */
export const setChairArchived = async (db: Db, { chairId, archived }: { chairId: string; archived: boolean }) => {
  // One moment serves both columns; restoring a chair empties the first but still moves the
  // second.
  const now = new Date().toISOString();
  const changes = { archived_at: archived ? now : null, updated_at: now };
  await db.updateTable('chairs').set(changes).where('id', '=', chairId).execute();
};
