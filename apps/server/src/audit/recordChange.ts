import { randomUUID } from 'node:crypto';
import { AUDIT_METADATA_VERSION } from '@quorvelane/domain/auditEntries';
import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { describe, type TableName } from '@quorvelane/domain/tables';
import { fromStored } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { perTable } from '../store/perTable.ts';
import { auditLog } from './auditLog.ts';
import { relatedNames, userName } from './relatedNames.ts';

export type Actor = {
  userId: string;
  /** One for all that is written together. */
  batchId: string;
  /** The number that the device gave to the write. */
  transactionId?: string | null;
  /** When it was done, if not now: for a history that is made up. */
  at?: string;
};

export type RecordedChange = {
  organizationId: string;
  table: TableName;
  before?: AnyRow;
  after?: AnyRow;
  clientChangeId?: number | null;
  /** The same instant for all that is written together, so that the device's order decides within it. */
  at: string;
};

/** Pictures would make up most of the history and tell nothing in it. */
const UNTOLD_COLUMNS = new Set(['thumbnail_base64']);

const toldColumns = perTable((table) =>
  Object.entries(describe(table).columns).filter(([name, { secret }]) => !secret && !UNTOLD_COLUMNS.has(name)),
);

const snapshotOf = (table: TableName, row: AnyRow) => ({
  id: row.id,
  ...Object.fromEntries(toldColumns(table).map(([name, column]) => [name, fromStored(column, row[name] ?? null)])),
});

const diffOf = (table: TableName, before: AnyRow, after: AnyRow) =>
  Object.fromEntries(
    toldColumns(table)
      .filter(([name]) => (before[name] ?? null) !== (after[name] ?? null))
      .map(([name, column]) => [
        name,
        { before: fromStored(column, before[name] ?? null), after: fromStored(column, after[name] ?? null) },
      ]),
  );

/** Who made the changes, as the clinic knows them. */
const describeActor = (rows: Services['rows'], userId: string, organizationId: string) => ({
  memberId: rows.find('user_organization_associations', { user_id: userId, organization_id: organizationId })[0]?.id,
  name: userName(rows, userId),
  gender: spokenGenderOf(rows.find('user_profiles', { user_id: userId })[0]?.gender),
});

/**
 * Writes changes of a clinic's rows into its history; make one for all that is written together. Call it before a
 * deleted row's surroundings are gone.
 */
export const makeRecorder = ({ store, rows }: Pick<Services, 'store' | 'rows'>, actor: Actor) => {
  const log = auditLog(store);
  const actors = new Map<string, ReturnType<typeof describeActor>>();

  return ({ organizationId, table, before, after, clientChangeId = null, at }: RecordedChange): void => {
    const row = after ?? before;
    if (!row) return;
    const { memberId, name, gender } = actors.get(organizationId) ?? describeActor(rows, actor.userId, organizationId);
    actors.set(organizationId, { memberId, name, gender });
    const versions = [before, after].filter((version) => version !== undefined);
    log.add({
      id: randomUUID(),
      organization_id: organizationId,
      table_name: table,
      operation: !before ? 'INSERT' : after ? 'UPDATE' : 'DELETE',
      created_at: at,
      client_change_id: clientChangeId,
      user_organization_association_id: memberId ?? null,
      local_client_transaction_id: actor.transactionId ?? null,
      batch_id: actor.batchId,
      performed_by_user_name: name,
      metadata: JSON.stringify({
        v: AUDIT_METADATA_VERSION,
        snapshot: snapshotOf(table, row),
        ...(before && after && { diff: diffOf(table, before, after) }),
        actor: { gender },
        related: relatedNames(rows, table, versions, organizationId),
      }),
    });
  };
};
