import { setImmediate } from 'node:timers/promises';
import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Services } from '../../services.ts';
import { clinicOf } from '../../store/clinicOf.ts';
import { syncLogOf } from '../../store/syncLog.ts';

/** Rows deleted in one transaction: the event loop is blocked meanwhile, and with it everybody else. */
const STEP_ROWS = 500;

/** Deleted last, since they tell who owns the clinic: a deletion that was interrupted can be resumed. */
const LAST_TABLES: readonly TableName[] = ['organizations', 'user_organization_associations'];

const stepsToClinic = (table: TableName): number => {
  const { clinicBy = [], columns } = describe(table);
  if (clinicBy.length === 0 || clinicBy.includes('organization_id')) return 0;
  return 1 + Math.max(...clinicBy.map((column) => stepsToClinic(columns[column]?.to as TableName)));
};

/** Rows that belong to the clinic only through others go before these. */
const tables = syncedTableNames
  .filter((table) => !LAST_TABLES.includes(table))
  .sort((one, other) => stepsToClinic(other) - stepsToClinic(one));

function* stepsOf<T>(items: readonly T[]) {
  for (let start = 0; start < items.length; start += STEP_ROWS) yield items.slice(start, start + STEP_ROWS);
}

/** Deletes all rows of a clinic but itself and its members, in steps. */
export const emptyClinic = async (
  { rows, store }: Pick<Services, 'rows' | 'store'>,
  organizationId: string,
  signal: AbortSignal,
): Promise<void> => {
  const rest = async () => {
    await setImmediate();
    signal.throwIfAborted();
  };
  // First, or every single row would be logged as deleted for devices that lose all of it at once.
  store.transaction(() => syncLogOf(store).forget(organizationId));
  for (const table of tables) {
    const own: string[] = [];
    for (const step of stepsOf(rows.find(table, {}))) {
      for (const row of step) if (clinicOf(rows.read, table, row) === organizationId) own.push(row.id);
      await rest();
    }
    for (const step of stepsOf(own)) {
      store.transaction(() => {
        for (const id of step) rows.remove(table, id);
      });
      await rest();
    }
  }
};
