import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { type Actor, type RecordedChange, recordChanges } from '../audit/recordChange.ts';
import { withArrival } from '../objects/arrivals.ts';
import { isUploadProgress } from '../objects/isUploadProgress.ts';
import { noteAppointmentChanges } from '../reminders/appointmentChanges.ts';
import { noteClosedVisits } from '../reminders/closedVisits.ts';
import { changedColumnsOf } from '../restore/changedColumns.ts';
import { deletedRowsOf } from '../restore/deletedRows.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { clinicOf } from '../store/clinicOf.ts';
import type { Rows } from '../store/rows.ts';
import { isConvertedAmount, renewOtherCurrencyAmounts, type WrittenRow } from './otherCurrencyAmounts.ts';
import { referencesTo } from './whenGone.ts';

export type { Actor } from '../audit/recordChange.ts';

export type RowChange<T extends TableName = TableName> = {
  table: T;
  id: string;
  /** The whole row; null deletes it. */
  row: Partial<StoredRow<T>> | null;
  /** The number of the change in the queue of the device that made it. */
  clientChangeId?: number;
};

type RowName = { table: TableName; id: string };

/** Thrown for a row that others still refer to: it can't be deleted. */
export class StillInUseError extends Error {
  readonly row: RowName;

  constructor(row: RowName, usedBy: TableName) {
    super(`${row.table} ${row.id} is still in use by ${usedBy}`);
    this.name = 'StillInUseError';
    this.row = row;
  }
}

/** Columns that the server fills from the row's surroundings. */
const complete = (
  { store, rows }: Pick<Services, 'store' | 'rows'>,
  table: TableName,
  row: AnyRow,
  organizationId: string | null,
): AnyRow => {
  if (table === 'member_work_schedules') {
    const membership = rows.read('user_organization_associations', String(row.organization_association_id));
    return { ...row, user_id: membership?.user_id ?? null };
  }
  if (table === 'files' || table === 'patient_documents') return withArrival(store, table, row, organizationId);
  const isWithoutClinic = 'organization_id' in describe(table).columns && !row.organization_id;
  return isWithoutClinic ? { ...row, organization_id: organizationId } : row;
};

/** Resolves the rights of members whose roles or overrides were written. */
const renewRights = (rows: Rows, written: Iterable<WrittenRow>): void => {
  const members = new Map<string, [string, string]>();
  for (const { table, before, after } of written) {
    if (table !== 'user_organization_associations' && table !== 'permission_overrides') continue;
    for (const { user_id, organization_id } of [before, after].filter((row) => row !== undefined)) {
      if (user_id && organization_id) {
        members.set(`${user_id}/${organization_id}`, [String(user_id), String(organization_id)]);
      }
    }
  }
  for (const member of members.values()) resolveRights(rows, ...member);
};

/**
 * Writes checked changes with all that follows from them: the history, what goes with a deleted row, the rights of
 * a member, amounts in other currencies, news for a patient. What follows is worked out once, after the last change.
 * Without an actor the history says nothing of it.
 */
export const applyChanges = (
  services: Pick<Services, 'store' | 'rows'>,
  actor: Actor | null,
  changes: readonly RowChange[],
): void => {
  const { store, rows } = services;
  const news: RecordedChange[] = [];
  const written = new Map<string, WrittenRow>();
  const deleted: RowName[] = [];
  const deletedRows = deletedRowsOf(store);
  const changedColumns = changedColumnsOf(store);

  const write = ({ table, id, row, clientChangeId }: RowChange) => {
    const before = rows.read(table, id) as AnyRow | undefined;
    const sent = row ? ({ ...row, id } as AnyRow) : undefined;
    const judged = sent ?? before;
    if (!judged) return;
    const organizationId = clinicOf(rows.read, table, judged);
    const after = sent && complete(services, table, sent, organizationId);
    if (before && after && !actor?.isRepeated) changedColumns.note(table, before, after);
    if (after) rows.write(table, after as StoredRow<TableName>);
    if (actor && organizationId && !isConvertedAmount(rows, table, judged) && !isUploadProgress(before, after)) {
      news.push({ organizationId, table, before, after, clientChangeId });
    }
    if (!after) deleted.push({ table, id });
    const key = `${table}/${id}`;
    const known = written.get(key);
    written.set(key, { table, before: known ? known.before : before, after });
  };

  const isGone = ({ table, id }: RowName) => {
    const known = written.get(`${table}/${id}`);
    return known !== undefined && !known.after;
  };

  const followDeletion = ({ table, id }: RowName) => {
    for (const { table: other, column, fate } of referencesTo(table)) {
      if (fate === 'keep') continue;
      for (const row of rows.find(other, { [column]: id })) {
        if (isGone({ table: other, id: row.id })) continue;
        if (!fate) throw new StillInUseError({ table, id }, other);
        write({ table: other, id: row.id, row: fate === 'clear' ? { ...row, [column]: null } : null });
      }
    }
  };

  /** Deletes a document's file along with it, even if the device forgot to, unless another document has the same. */
  const deleteFile = ({ table, id }: RowName) => {
    const fileId = table === 'patient_documents' && rows.read(table, id)?.file_id;
    if (!fileId || isGone({ table: 'files', id: fileId }) || !rows.read('files', fileId)) return;
    const isUsed = rows.find('patient_documents', { file_id: fileId }).some((row) => !isGone({ table, id: row.id }));
    if (!isUsed) write({ table: 'files', id: fileId, row: null });
  };

  store.transaction(() => {
    for (const change of changes) write(change);
    // The list grows while it is walked: a deletion may cascade to more rows, and these to others.
    for (const row of deleted) {
      if (!isGone(row)) continue;
      deleteFile(row);
      followDeletion(row);
    }
    if (actor) recordChanges(services, actor, news);
    // Deleted last, children first: their history still needs the names of the rows that they belonged to.
    for (const row of deleted.reverse()) {
      if (!isGone(row)) continue;
      rows.remove(row.table, row.id);
      deletedRows.note(row.table, row.id);
      changedColumns.forget(row.table, row.id);
    }
    renewRights(rows, written.values());
    renewOtherCurrencyAmounts(store, rows, written);
    // History that is made up (`at`) is no news for patients.
    if (actor?.at) return;
    if (!actor?.isRepeated) noteAppointmentChanges(store, written.values());
    noteClosedVisits(services, written.values());
  });
};

/** `applyChanges` for a single one. */
export const applyChange = <T extends TableName>(
  services: Pick<Services, 'store' | 'rows'>,
  actor: Actor | null,
  change: RowChange<T>,
): void => applyChanges(services, actor, [change as RowChange]);
