import { randomUUID } from 'node:crypto';
import { describe, isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import type { UploadChange } from '@quorvelane/domain/upload';
import { inSteps } from '../jobs/inSteps.ts';
import { makeReader, type Reader } from '../rights/makeReader.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { isConvertedAmount } from '../sync/otherCurrencyAmounts.ts';
import { applyTransaction } from '../sync/upload/applyTransaction.ts';
import { Refusal } from '../sync/upload/Refusal.ts';
import { inTurnOf } from '../sync/upload.ts';
import { whenGone } from '../sync/whenGone.ts';
import { changedColumnsOf } from './changedColumns.ts';
import { changedAt, deletedRowsOf } from './deletedRows.ts';
import { mergeRow } from './mergeRow.ts';
import { newestOperationOf } from './newestOperationOf.ts';
import { restoreMember } from './restoreMember.ts';

/** A row as the server once sent it to a device. */
export type KeptRow = {
  table_name: string;
  id: string;
  value: Record<string, unknown>;
  /** The one by which the device got the row. Earlier builds don't tell it. */
  operation?: number;
};

/**
 * The whole row as its device has it: empty columns are not sent. Those that the device doesn't get are left out, since
 * their being empty says nothing about the row. Prices come all or none.
 */
const wholeRow = (table: TableName, value: KeptRow['value']): Record<string, unknown> => {
  const { columns } = describe(table);
  const sent = Object.fromEntries(Object.entries(value).filter(([, one]) => one !== null));
  const hasPrices = Object.keys(sent).some((name) => columns[name]?.price);
  const onDevice = Object.keys(columns).filter(
    (name) => !columns[name]?.withheld && (hasPrices || !columns[name]?.price),
  );
  return { ...Object.fromEntries(onDevice.map((name) => [name, null])), ...sent };
};

/**
 * A stored row for the same thing, such as the same label on the same patient (`oneFor`). There was only one at a time,
 * so the older of both had been deleted.
 */
const findTwin = ({ rows }: Services, { table_name, value }: KeptRow): AnyRow | undefined => {
  const { oneFor } = describe(table_name as TableName);
  if (!oneFor?.every((column) => value[column])) return undefined;
  const where = Object.fromEntries(oneFor.map((column) => [column, value[column]]));
  return rows.find(table_name as TableName, where)[0] as AnyRow | undefined;
};

/** Stored hours of the same owner from another save. Each replaces the whole week, so the older one had been deleted. */
const findOtherWeek = ({ rows }: Services, reader: Reader, { table_name, value }: KeptRow): AnyRow[] => {
  const table = table_name as TableName;
  const { wholeFor } = describe(table);
  if (!wholeFor || !value[wholeFor]) return [];
  const stored = rows.find(table, { [wholeFor]: value[wholeFor] }) as AnyRow[];
  return stored.filter((row) => reader(table, row.id)('updated_at') && row.updated_at !== (value.updated_at ?? null));
};

const changeOf = (table_name: TableName, id: string) => ({ table_name, id, row_id: id, client_change_id: 0 });

/** The changes that restore the row; none when the server's own is newer, or has been deleted since. */
const changesFor = (services: Services, reader: Reader, kept: KeptRow, gap: number): UploadChange[] => {
  const { rows, store } = services;
  const { table_name, id, value, operation } = kept;
  if (!isSyncedTableName(table_name)) return [];
  const change = changeOf(table_name, id);
  const stored = rows.read(table_name, id) as AnyRow | undefined;
  if (!stored) {
    if (deletedRowsOf(store).has(table_name, id, value) || isConvertedAmount(rows, table_name, { ...value, id }))
      return [];
    const twin = findTwin(services, kept);
    if (twin && changedAt(twin) >= changedAt(value)) {
      const missing = Object.entries(value).filter(([name]) => (twin[name] ?? null) === null);
      return [{ ...changeOf(table_name, twin.id), operation: 'insert', value: Object.fromEntries(missing) }];
    }
    const otherWeek = findOtherWeek(services, reader, kept);
    const isNewer = (row: AnyRow) =>
      newestOperationOf(store)(table_name, row.id) > gap && changedAt(row) > changedAt(value);
    if (otherWeek.some(isNewer)) return [];
    const insertion: UploadChange = { ...change, operation: 'insert', value };
    changedColumnsOf(store).noteRestored(
      table_name,
      { id, columns: Object.keys(wholeRow(table_name, value)) },
      { changedAt: changedAt(value), lostOperation: operation ?? 0 },
    );
    const replaced = [...(twin ? [twin] : []), ...otherWeek];
    return [...replaced.map((row) => ({ ...changeOf(table_name, row.id), operation: 'delete' as const })), insertion];
  }
  // Whether the stored row is newer may only be told to those who can read its time.
  if (!reader(table_name, id)('updated_at')) return [{ ...change, operation: 'insert', value }];
  const { columns } = describe(table_name);
  const sent = Object.entries(wholeRow(table_name, value)).filter(([name]) => columns[name]?.guard !== 'server');
  const merged = mergeRow(store, table_name, stored, { returned: Object.fromEntries(sent), operation, gap });
  return Object.keys(merged).length > 0 ? [{ ...change, operation: 'update', value: merged }] : [];
};

const TRANSFER_ROWS = 2;

/** Rows that only make sense together: the two of a transfer between wallets. All others stand alone. */
const groupsIn = (kept: readonly KeptRow[]): number[][] => {
  const groups = new Map<unknown, number[]>();
  for (const [index, { table_name, value }] of kept.entries()) {
    const key = (table_name === 'transactions' && value.transfer_group_id) || index;
    groups.set(key, [...(groups.get(key) ?? []), index]);
  }
  return [...groups.values()];
};

/**
 * Whether the row came before one that it refers to. Then it was not kept, or without that reference; sent again later,
 * it is completed.
 */
const isEarly = ({ rows }: Services, { table_name, id, value }: KeptRow): boolean => {
  if (!isSyncedTableName(table_name)) return false;
  // Nobody can read a payment before its money is there, and so nobody complete it.
  if (table_name === 'payment_groups' && rows.find('transactions', { payment_group_id: id }).length === 0) return true;
  return Object.entries(describe(table_name).columns).some(([column, { to }]) => {
    const id = value[column];
    const isNeeded = ['remove', 'clear'].includes(whenGone(table_name, column) ?? '');
    return to && isNeeded && id && !rows.read(to as TableName, String(id));
  });
};

/** Deletes a restored row that another device had deleted later, if one of those who did that may. */
const deleteRestored = (services: Services, { table_name, id, value }: KeptRow, batchId: string) => {
  const change: UploadChange = { table_name, id, row_id: id, client_change_id: 0, operation: 'delete' };
  const deletedRows = deletedRowsOf(services.store);
  for (const { user_id, deleted_at } of deletedRows.claims(table_name, id, value)) {
    try {
      applyTransaction(services, user_id, { id: null, changes: [change] }, { batchId, isRepeated: true });
      deletedRows.note(table_name, id, deleted_at);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  }
};

/**
 * Takes rows back from a device that the server lost when its database was restored from a backup. Each row is checked
 * like any write of that user; what this user may not write, another member's device brings. Returns the indexes of the
 * rows that were refused or came too early. The device sends those again: by then what they refer to has arrived.
 * `gap`: the last operation of the copy.
 */
export const restoreRows = (
  services: Services,
  userId: string,
  kept: readonly KeptRow[],
  gap = 0,
  // One entry in the clinic's history, not thousands.
  batchId = randomUUID(),
): number[] => {
  const reader = makeReader(services, userId);
  const refused = groupsIn(kept).flatMap((group) => {
    if (group.length > TRANSFER_ROWS) return group;
    const isMemberRestored = restoreMember(services, userId, kept[group[0] as number] as KeptRow);
    if (isMemberRestored !== undefined) return isMemberRestored ? [] : group;
    try {
      const isChanged = services.store.transaction(() => {
        const changes = group.flatMap((index) => changesFor(services, reader, kept[index] as KeptRow, gap));
        applyTransaction(services, userId, { id: null, changes }, { reader, restores: true, batchId });
        for (const { table_name, id, value } of changes) {
          const fileId = table_name === 'files' ? id : table_name === 'patient_documents' && value?.file_id;
          if (fileId) services.objects.noteRestored(String(fileId));
        }
        return changes.length > 0;
      });
      return isChanged && group.some((index) => isEarly(services, kept[index] as KeptRow)) ? group : [];
    } catch (error) {
      if (error instanceof Refusal) return group;
      throw error;
    }
  });
  // Parents came first, and can't be deleted before what refers to them.
  for (const row of kept.toReversed()) deleteRestored(services, row, batchId);
  return refused;
};

/** Rows that are restored at once. */
const PORTION = 10;

/** `restoreRows` for all that a device sends, while others are served. */
export const restoreRowsInSteps = async (
  services: Services,
  userId: string,
  kept: readonly KeptRow[],
  gap: number,
  signal: AbortSignal,
): Promise<number[]> => {
  const portions: number[][] = [];
  for (const group of groupsIn(kept)) {
    const last = portions.at(-1);
    if (last && last.length < PORTION) last.push(...group);
    else portions.push(group);
  }
  const batchId = randomUUID();
  const refused: number[] = [];
  const restore = (portion: number[]) => {
    const rows = portion.map((index) => kept[index] as KeptRow);
    for (const index of restoreRows(services, userId, rows, gap, batchId)) refused.push(portion[index] as number);
  };
  await inSteps(services.store, signal, portions, restore, (step) => inTurnOf(userId, step));
  return refused;
};
