import { isDeepStrictEqual } from 'node:util';
import { describe, type TableName } from '@quorvelane/domain/tables';
import { fromStored } from '@quorvelane/domain/upload';
import type { Services } from '../../apps/server/src/services.ts';
import type { AnyRow } from '../../apps/server/src/store/anyRow.ts';
import type { NotedChange } from './makeDevice';

type Values = Record<string, unknown>;
type Entry = {
  table: TableName;
  operation: 'INSERT' | 'UPDATE' | 'DELETE';
  memberId: string;
  clientChangeId: number | null;
  snapshot: Values & { id: string };
  diff?: Record<string, { before: unknown; after: unknown }>;
};

/** The history of a clinic as the server keeps it, in its order. */
export const readHistory = ({ store }: Services, organizationId: string): Entry[] =>
  store.sqlite
    .prepare<[string], Record<string, string> & { client_change_id: number | null }>(
      'select * from audit_log where organization_id = ? order by id',
    )
    .all(organizationId)
    .map(({ table_name, operation, user_organization_association_id, client_change_id, metadata }) => ({
      table: table_name as TableName,
      operation: operation as Entry['operation'],
      memberId: user_organization_association_id ?? '',
      clientChangeId: client_change_id,
      ...JSON.parse(metadata ?? ''),
    }));

/**
 * Goes through the history from the beginning: each entry must begin where the one before it ended, and in the end
 * the rows must be as the history says. Returns what does not add up.
 */
export const findGaps = ({ rows }: Services, history: readonly Entry[]): string[] => {
  const told = new Map<string, { table: TableName; values: Values | undefined }>();
  const gaps: string[] = [];
  for (const { table, operation, snapshot, diff = {} } of history) {
    const key = `${table}/${snapshot.id}`;
    const known = told.get(key)?.values;
    const isKnown = operation === 'INSERT' ? !known : !!known;
    const follows = Object.entries(diff).every(([name, { before }]) => isDeepStrictEqual(known?.[name], before));
    if (!isKnown || !follows) gaps.push(`${operation} of ${key} does not follow from what was before`);
    const changed = Object.fromEntries(Object.entries(diff).map(([name, { after }]) => [name, after]));
    told.set(key, { table, values: operation === 'DELETE' ? undefined : { ...(known ?? snapshot), ...changed } });
  }
  for (const [key, { table, values }] of told) {
    const row = rows.read(table, key.slice(table.length + 1)) as AnyRow | undefined;
    const { columns } = describe(table);
    const stored =
      row &&
      Object.fromEntries(
        Object.keys(columns).map((name) => [name, fromStored(columns[name] as never, row[name] ?? null)]),
      );
    if (!isDeepStrictEqual(stored && { id: row.id, ...stored }, values)) gaps.push(`${key} is not as the history ends`);
  }
  return gaps;
};

/** How often the history tells of the change, by whom it was made and with what was written. */
export const countEntries = (history: readonly Entry[], change: NotedChange): number =>
  history.filter(
    ({ table, memberId, clientChangeId, snapshot }) =>
      table === change.table &&
      snapshot.id === change.rowId &&
      memberId === change.memberId &&
      clientChangeId === change.clientChangeId &&
      Object.entries(change.values).every(([name, value]) => isDeepStrictEqual(snapshot[name], value)),
  ).length;
