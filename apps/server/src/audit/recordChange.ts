import { AUDIT_METADATA_VERSION } from '@quorvelane/domain/auditEntries';
import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { describe, type TableName } from '@quorvelane/domain/tables';
import { fromStored } from '@quorvelane/domain/upload';
import type { FindRows } from '../rights/readRights.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import type { ReadRow } from '../store/clinicOf.ts';
import { perTable } from '../store/perTable.ts';
import { auditLog, type NewAuditRecord } from './auditLog.ts';
import { audienceOfEntry } from './entryAudience.ts';
import { makeNamer, userName } from './relatedNames.ts';

export type Actor = {
  userId: string;
  /** Acts for the service: the clinic is told their name, though they may be no member. */
  isOperator?: boolean;
  /** The same for all that is written together. */
  batchId: string;
  /** The number that the device gave to the write. */
  transactionId?: string | null;
  /** Was done before, on the server that was lost: patients were told then. */
  isRepeated?: boolean;
  /** When it was done, if not now: for a history that is made up. */
  at?: string;
};

export type RecordedChange = {
  organizationId: string;
  table: TableName;
  before?: AnyRow;
  after?: AnyRow;
  clientChangeId?: number | null;
};

/** Pictures, which would make up most of the history and tell nothing in it. */
const UNRECORDED_COLUMNS = new Set(['thumbnail_base64']);

const recordedColumns = perTable((table) =>
  Object.entries(describe(table).columns).filter(
    ([name, { secret, withheld }]) => !secret && !withheld && !UNRECORDED_COLUMNS.has(name),
  ),
);

const snapshotOf = (table: TableName, row: AnyRow) => ({
  id: row.id,
  ...Object.fromEntries(recordedColumns(table).map(([name, column]) => [name, fromStored(column, row[name] ?? null)])),
});

const diffOf = (table: TableName, before: AnyRow, after: AnyRow) =>
  Object.fromEntries(
    recordedColumns(table)
      .filter(([name]) => (before[name] ?? null) !== (after[name] ?? null))
      .map(([name, column]) => [
        name,
        { before: fromStored(column, before[name] ?? null), after: fromStored(column, after[name] ?? null) },
      ]),
  );

/**
 * Who made the changes, as the clinic knows them. It learns no name of somebody who is no member of it: strangers can
 * be invited by their number, and refuse.
 */
const describeActor = (rows: Services['rows'], { userId, isOperator }: Actor, organizationId: string) => {
  const [member] = rows.find('user_organization_associations', { user_id: userId, organization_id: organizationId });
  const isKnown = Boolean(member) || isOperator;
  return {
    memberId: member?.id,
    name: isKnown ? userName(rows, userId) : null,
    gender: spokenGenderOf(isKnown ? rows.find('user_profiles', { user_id: userId })[0]?.gender : null),
  };
};

/** Reads rows as they were before these changes. */
const readerBefore = (read: ReadRow, changes: readonly RecordedChange[]): ReadRow => {
  const earlier = new Map<string, AnyRow | undefined>();
  for (const { table, before, after } of changes) {
    const key = `${table}/${(before ?? after)?.id}`;
    if (!earlier.has(key)) earlier.set(key, before);
  }
  return (table, id) => {
    const key = `${table}/${id}`;
    return earlier.has(key) ? earlier.get(key) : read(table, id);
  };
};

/**
 * Writes what was changed together into the history. To be called when all of it is written, but before deleted rows
 * are gone: who may read an entry, and with which names it is told, follows from the rows around the changed one.
 */
export const recordChanges = (
  { store, rows }: Pick<Services, 'store' | 'rows'>,
  actor: Actor,
  changes: readonly RecordedChange[],
): void => {
  const created_at = actor.at ?? new Date().toISOString();
  const actors = new Map<string, ReturnType<typeof describeActor>>();
  const relatedNames = makeNamer(rows);
  const now = { read: rows.read as ReadRow, find: rows.find as FindRows };
  const earlier = { ...now, read: readerBefore(now.read, changes) };

  const toRecord = ({ organizationId, table, before, after, clientChangeId }: RecordedChange): NewAuditRecord => {
    const row = (after ?? before) as AnyRow;
    const { memberId, name, gender } = actors.get(organizationId) ?? describeActor(rows, actor, organizationId);
    actors.set(organizationId, { memberId, name, gender });
    const diff = before && after && diffOf(table, before, after);
    const versions = [before, after].filter((version) => version !== undefined);
    return {
      organization_id: organizationId,
      audience: audienceOfEntry(
        table,
        before && { row: before, lookup: earlier },
        after && { row: after, lookup: now },
        diff && Object.keys(diff),
      ),
      table_name: table,
      operation: !before ? 'INSERT' : after ? 'UPDATE' : 'DELETE',
      created_at,
      client_change_id: clientChangeId ?? null,
      user_organization_association_id: memberId ?? null,
      local_client_transaction_id: actor.transactionId ?? null,
      batch_id: actor.batchId,
      performed_by_user_name: name,
      metadata: JSON.stringify({
        v: AUDIT_METADATA_VERSION,
        snapshot: snapshotOf(table, row),
        ...(diff && { diff }),
        actor: { gender },
        related: relatedNames(table, versions, organizationId),
      }),
    };
  };
  const log = auditLog(store).beginWrite();
  // One by one: an import's entries are too many to be held at once.
  for (const change of changes) log.add(toRecord(change));
};
