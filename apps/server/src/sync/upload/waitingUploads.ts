/*
 * Stores whole transactions as JSON beside the clinics that they wait for, and gives them back one
 * at a time by number. `add` also records which rows each one changes, and `clinicsBefore`
 * searches that record for the rows that a later change names. A waiting transaction is found with
 * `nextDue`, loaded with `read` and dropped with `remove`. Whether a clinic has opened is held in
 * memory only, so a restart forgets it.
 */
import { describe, isSyncedTableName } from '@quorvelane/domain/tables';
import { type UploadChange, type UploadTransaction, writeJson } from '@quorvelane/domain/upload';
import { perStore } from '../../store/perStore.ts';

type Waiting = { user_id: string; sent: string };
type Queue = Pick<UploadTransaction, 'client_db_id'>;

/** The row that is changed, and those that it names. */
export const rowsNamedBy = ({ table_name: table, id, value }: UploadChange): [table: string, id: string][] => {
  // A table that isn't synced has no known columns, so the result is just the row itself.
  const { columns } = isSyncedTableName(table) ? describe(table) : { columns: {} as never };
  const parents = Object.entries(value ?? {}).flatMap(([name, named]): [string, string][] => {
    const parentTable = Object.hasOwn(columns, name) ? columns[name]?.to : undefined;
    // Null references are left out, as they name no row.
    return parentTable && typeof named === 'string' ? [[parentTable, named]] : [];
  });
  return [[table, id], ...parents];
};

/** Transactions for clinics that are banned, whole and in the order in which they came. */
export const waitingUploadsOf = perStore(({ sqlite }) => {
  const insert = sqlite.prepare(`
    insert into waiting_uploads (user_id, client_db_id, clinics, sent, arrived_at) values (?, ?, ?, ?, ?)
  `);
  // One transaction may insert a row and then update it; `or ignore` lets the second entry pass
  // where it would repeat the first.
  const insertRow = sqlite.prepare('insert or ignore into waiting_rows values (?, ?, ?)');
  // One banned clinic holds back the whole transaction: with clinics A and B, lifting the ban on A
  // alone changes nothing. Passing the last number seen moves on to the next candidate, even if
  // the earlier one is still stored.
  const selectDue = sqlite.prepare<[number], { number: number; device: string }>(`
    select number, user_id || ' ' || client_db_id as device from waiting_uploads where number > ? and not exists (
      select 1 from json_each(clinics) join organizations on organizations.id = value where banned_at is not null
    )
    order by number limit 1
  `);
  const select = sqlite.prepare<[number], Waiting>('select user_id, sent from waiting_uploads where number = ?');
  const remove = sqlite.prepare('delete from waiting_uploads where number = ?');
  const selectClinics = sqlite
    .prepare<[string, string], string>(`
      select distinct value from waiting_uploads, json_each(clinics) where user_id = ? and client_db_id = ? order by 1
    `)
    .pluck();
  // Limited to the same user and device: a row that waits in another device's transaction doesn't
  // count.
  const selectClinicsOfRow = sqlite
    .prepare<[string, string, string, string], string>(`
      select distinct value from waiting_rows join waiting_uploads on number = upload, json_each(clinics)
      where table_name = ? and row_id = ? and user_id = ? and client_db_id = ?
    `)
    .pluck();
  const removeOfUser = sqlite.prepare('delete from waiting_uploads where user_id = ?');
  // A transaction for several clinics is deleted whole, even if just one of them is forgotten.
  const removeOfClinic = sqlite.prepare(
    'delete from waiting_uploads where exists (select 1 from json_each(clinics) where value = ?)',
  );

  let hasOpened = false;

  return {
    add: (userId: string, transaction: UploadTransaction, clinics: readonly string[]): void => {
      const sent = writeJson(transaction) ?? '';
      const now = new Date().toISOString();
      // A missing `client_db_id` gets the same default here as in the lookups below, which
      // therefore find it again.
      const { lastInsertRowid } = insert.run(
        userId,
        transaction.client_db_id ?? '',
        JSON.stringify(clinics),
        sent,
        now,
      );
      // The new row's id is what `upload` is matched with, so the transaction has to be inserted
      // first.
      for (const { table_name, id } of transaction.changes) insertRow.run(lastInsertRowid, table_name, id);
    },
    /** The clinics for which something of this device waits. */
    clinicsOf: (userId: string, { client_db_id = '' }: Queue): string[] => selectClinics.all(userId, client_db_id),
    /**
     * The clinics for which the device's earlier changes wait that a change builds on: without the patient, the
     * treatment would be refused.
     */
    clinicsBefore: (userId: string, { client_db_id = '' }: Queue, change: UploadChange): string[] =>
      rowsNamedBy(change).flatMap(([table, id]) => selectClinicsOfRow.all(table, id, userId, client_db_id)),
    /** The next transaction whose clinics are all open. */
    nextDue: (after: number): { number: number; device: string } | undefined => selectDue.get(after),
    // The number must still be stored: after `remove` there is no row to destructure, and this
    // throws.
    read: (number: number): { userId: string; transaction: UploadTransaction } => {
      const { user_id, sent } = select.get(number) as Waiting;
      return { userId: user_id, transaction: JSON.parse(sent) };
    },
    /** To be called when a clinic's ban is lifted. */
    noteOpening: (): void => {
      hasOpened = true;
    },
    /** Whether an opening was noted since the last call. */
    takeOpening: (): boolean => {
      // Reading also resets the flag, so two openings noted in a row give one true, then false.
      const had = hasOpened;
      hasOpened = false;
      return had;
    },
    remove: (number: number): void => void remove.run(number),
    forgetUser: (userId: string): void => void removeOfUser.run(userId),
    forgetClinic: (organizationId: string): void => void removeOfClinic.run(organizationId),
  };
});
