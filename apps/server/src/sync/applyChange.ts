import { clinicOf } from '@quorvelane/domain/clinicOf';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { type Actor, recordChange } from '../audit/recordChange.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import type { Rows } from '../store/rows.ts';
import { renewOtherCurrencyAmounts, type WrittenRow } from './otherCurrencyAmounts.ts';
import { referencesTo } from './whenGone.ts';

export type { Actor } from '../audit/recordChange.ts';

export type RowChange = {
  table: TableName;
  id: string;
  /** The whole row; null deletes it. */
  row: Partial<StoredRow<TableName>> | null;
  /** The number of the change in the queue of the device that made it. */
  clientChangeId?: number;
};

/** Rows that are still named by others can't be deleted. */
export class StillInUseError extends Error {
  readonly change: { table: TableName; id: string };
  readonly usedBy: TableName;

  constructor(change: { table: TableName; id: string }, usedBy: TableName) {
    super(`${change.table} ${change.id} is still in use by ${usedBy}`);
    this.name = 'StillInUseError';
    this.change = change;
    this.usedBy = usedBy;
  }
}

/** Columns that the server fills from the row's surroundings. */
const completed = (rows: Rows, table: TableName, row: AnyRow): AnyRow => {
  if (table === 'member_work_schedules') {
    const membership = rows.read('user_organization_associations', String(row.organization_association_id));
    return { ...row, user_id: membership?.user_id ?? null };
  }
  return row;
};

/**
 * Writes checked changes with all that follows from them: the history, what goes with a deleted row, the rights of
 * a member, amounts in other currencies. What follows is worked out once, after the last change. Without an actor
 * the history says nothing of it.
 */
export const applyChanges = (
  services: Pick<Services, 'store' | 'rows'>,
  actor: Actor | null,
  changes: readonly RowChange[],
): void => {
  const { store, rows } = services;
  const at = new Date().toISOString();
  const written = new Map<string, WrittenRow>();

  const write = ({ table, id, row, clientChangeId }: RowChange) => {
    const before = rows.read(table, id) as AnyRow | undefined;
    const after = row ? completed(rows, table, { ...(row as Partial<AnyRow>), id }) : undefined;
    if (!before && !after) return;
    const organizationId = clinicOf(rows.read, table, after ?? (before as AnyRow));
    if (after) rows.write(table, after as StoredRow<TableName>);
    if (actor && organizationId) {
      recordChange(services, actor, { organizationId, table, before, after, clientChangeId, at });
    }
    if (!after) rows.remove(table, id);
    written.set(`${table}/${id}`, { table, before, after });
  };

  const followDeletion = (table: TableName, id: string) => {
    for (const { table: other, column, fate } of referencesTo(table)) {
      if (fate === 'keep') continue;
      for (const row of rows.find(other, { [column]: id })) {
        if (!fate) throw new StillInUseError({ table, id }, other);
        write({ table: other, id: row.id, row: fate === 'clear' ? { ...row, [column]: null } : null });
      }
    }
  };

  store.transaction(() => {
    for (const change of changes) write(change);
    // The map grows while it is walked: what goes with a deleted row may take others along.
    for (const { table, before, after } of written.values()) {
      if (before && !after) followDeletion(table, before.id);
    }
    const members = new Set<string>();
    for (const { table, before, after } of written.values()) {
      if (table === 'user_organization_associations' || table === 'permission_overrides') {
        for (const row of [before, after]) {
          if (row?.user_id && row.organization_id) members.add(JSON.stringify([row.user_id, row.organization_id]));
        }
      }
    }
    for (const member of members) resolveRights(rows, ...(JSON.parse(member) as [string, string]));
    renewOtherCurrencyAmounts(rows, written);
  });
};

/** `applyChanges` for a single one. */
export const applyChange = (services: Pick<Services, 'store' | 'rows'>, actor: Actor | null, change: RowChange): void =>
  applyChanges(services, actor, [change]);
