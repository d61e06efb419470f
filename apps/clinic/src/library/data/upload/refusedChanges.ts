import type { CommonPowerSyncDatabase, Transaction } from '@powersync/common';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { LateRefusal, RefusedChanges } from '@quorvelane/domain/upload';
import { type Kysely, sql } from 'kysely';

/** Marks a message of the server that doesn't name the record: its kind is directly followed by the reason. */
const NAMELESS = '»:';

/**
 * The name of the patient to whom a refused record belongs. The server doesn't tell it to users who may no longer see
 * the record. The device still has the row: nothing is removed from it before its own changes are sent.
 */
const nameOf = async (tx: Transaction, ids: string): Promise<string | undefined> => {
  const change = await tx.getOptional<{ type: string; id: string }>(
    `SELECT data ->> 'type' AS type, data ->> 'id' AS id FROM ps_crud
     WHERE id IN (SELECT value FROM json_each(?)) ORDER BY id LIMIT 1`,
    [ids],
  );
  const patient =
    change &&
    (await tx.getOptional<{ name: string }>(
      `SELECT trim(coalesce(patient.first_name, '') || ' ' || coalesce(patient.last_name, '')) AS name
       FROM "ps_data__${change.type}" AS changed
       JOIN patient_profiles AS patient ON patient.id = coalesce(changed.data ->> 'patient_profile_id', changed.id)
       WHERE changed.id = ?`,
      [change.id],
    ));
  return patient?.name;
};

/**
 * Stores refused changes with their values, so that the user can enter them again: a banner shows them, and the sync
 * restores the server's rows. They are copied from the queue by SQL, since an import has tens of thousands.
 */
export const keepRefusedChanges = (database: CommonPowerSyncDatabase, refused: readonly RefusedChanges[]) =>
  database.writeTransaction(async (tx) => {
    const now = new Date().toISOString();
    for (const { client_change_ids, code, message: told } of refused) {
      const ids = JSON.stringify(client_change_ids);
      const name = told.includes(NAMELESS) && (await nameOf(tx, ids));
      const message = name ? told.replace(NAMELESS, `» (${name}):`) : told;
      // Idempotent: the same answer comes again if the device was closed before the queue was cleared.
      await tx.execute(
        `DELETE FROM refused_changes WHERE id IN
           (SELECT CAST(id AS TEXT) FROM ps_crud WHERE id IN (SELECT value FROM json_each(?)))`,
        [ids],
      );
      await tx.execute(
        `INSERT INTO refused_changes
           (id, client_change_id, table_name, row_id, operation, value, code, message, refused_at)
         SELECT CAST(id AS TEXT), id, data ->> 'type', data ->> 'id',
           CASE data ->> 'op' WHEN 'PUT' THEN 'insert' WHEN 'PATCH' THEN 'update' ELSE 'delete' END,
           data -> 'data', ?, ?, ?
         FROM ps_crud WHERE id IN (SELECT value FROM json_each(?))`,
        [code, message, now, ids],
      );
    }
  });

/** Stores changes that were refused after they had left the queue; see `makeLateRefusals`. */
export const keepLateRefusals = (database: CommonPowerSyncDatabase, refused: readonly LateRefusal[]) =>
  database.writeTransaction(async (tx) => {
    const now = new Date().toISOString();
    for (const { client_change_id: id, table_name, row_id, operation, value, code, message } of refused) {
      await tx.execute('DELETE FROM refused_changes WHERE id = ?', [String(id)]);
      await tx.execute(
        `INSERT INTO refused_changes
           (id, client_change_id, table_name, row_id, operation, value, code, message, refused_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        [String(id), id, table_name, row_id, operation, value, code, message, now],
      );
    }
  });

const SHOWN = 3;

/** The messages of refusals that the user has not dismissed, the latest first. Changes of one save share a message. */
export const createBuildRefusedChangesQuery = () => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('refused_changes')
    .select(({ fn }) => ['message', fn.max('refused_at').as('refused_at')])
    .where('seen_at', 'is', null)
    .groupBy('message')
    .orderBy('refused_at', 'desc')
    .orderBy(({ fn }) => fn.min('client_change_id'))
    .limit(SHOWN);

/** Photos and papers that were refused and not yet dismissed. Only this device has them. */
export const createBuildRefusedDocumentsQuery = () => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('refused_changes')
    .select([
      sql<string>`value ->> 'file_id'`.as('fileId'),
      sql<string>`value ->> 'name'`.as('name'),
      sql<string | null>`value ->> 'mime_type'`.as('mimeType'),
    ])
    .where('table_name', '=', 'patient_documents')
    .where('operation', '=', 'insert')
    .where('seen_at', 'is', null);

/** Dismisses the refusals with these messages; they stay on the device. */
export const saveRefusedChangesSeen = async (db: Kysely<ClinicDatabase>, messages: readonly string[]) => {
  await db
    .updateTable('refused_changes')
    .set({ seen_at: new Date().toISOString() })
    .where('message', 'in', [...messages])
    .where('seen_at', 'is', null)
    .execute();
};
