import { randomUUID } from 'node:crypto';
import { describe, isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import type { UploadChange } from '@quorvelane/domain/upload';
import { makeReader, type Reader } from '../rights/makeReader.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { bringBackColleague } from './bringBackColleague.ts';
import { changedAt, deletedRowsOf } from './deletedRows.ts';
import { applyTransaction } from './upload/applyTransaction.ts';
import { Refusal } from './upload/Refusal.ts';
import { whenGone } from './whenGone.ts';

/** A row as the server once sent it to a device. */
export type KeptRow = { table_name: string; id: string; value: Record<string, unknown> };

/** Whether every device gets the column. On a device that doesn't, it is null, which says nothing about the row. */
const isOnAllDevices = (table: TableName, column: string): boolean => {
  const { price, withheld } = describe(table).columns[column] ?? {};
  return !price && !withheld;
};

/** The change that brings the row back; undefined when the server's own is newer, or has been deleted since. */
const changeFor = (
  { rows, store }: Services,
  reader: Reader,
  { table_name, id, value }: KeptRow,
): UploadChange | undefined => {
  if (!isSyncedTableName(table_name)) return undefined;
  const change = { table_name, id, row_id: id, client_change_id: 0 };
  const stored = rows.read(table_name, id) as AnyRow | undefined;
  if (!stored && deletedRowsOf(store).has(table_name, id, value)) return undefined;
  // Whether the stored row is newer may only be told to those who can read its time.
  if (!stored || !reader(table_name, id)('updated_at')) return { ...change, operation: 'insert', value };
  if (changedAt(stored) > changedAt(value)) return undefined;
  const { columns } = describe(table_name);
  const writable = Object.entries(value).filter(([name]) => columns[name]?.guard !== 'server');
  // An insert also fills in what a device with fewer rights left empty.
  if (changedAt(stored) === changedAt(value)) {
    return { ...change, operation: 'insert', value: Object.fromEntries(writable) };
  }
  const known = writable.filter(([name, sent]) => sent !== null || isOnAllDevices(table_name, name));
  return { ...change, operation: 'update', value: Object.fromEntries(known) };
};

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
const isEarly = ({ rows }: Services, { table_name, value }: KeptRow): boolean => {
  if (!isSyncedTableName(table_name)) return false;
  return Object.entries(describe(table_name).columns).some(([column, { to }]) => {
    const id = value[column];
    const isNeeded = ['remove', 'clear'].includes(whenGone(table_name, column) ?? '');
    return to && isNeeded && id && !rows.read(to as TableName, String(id));
  });
};

/** Deletes a returned row that another device had deleted later, if one of those who did that may. */
const deleteReturned = (services: Services, { table_name, id, value }: KeptRow, batchId: string) => {
  const change: UploadChange = { table_name, id, row_id: id, client_change_id: 0, operation: 'delete' };
  const deletedRows = deletedRowsOf(services.store);
  for (const { user_id, deleted_at } of deletedRows.claims(table_name, id, value)) {
    try {
      applyTransaction(services, user_id, { id: null, changes: [change] }, { batchId });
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
 */
export const bringBack = (services: Services, userId: string, kept: readonly KeptRow[]): number[] => {
  const reader = makeReader(services, userId);
  // One entry in the clinic's history, not thousands.
  const batchId = randomUUID();
  const refused = groupsIn(kept).flatMap((group) => {
    const isColleagueBack = bringBackColleague(services, userId, kept[group[0] as number] as KeptRow);
    if (isColleagueBack !== undefined) return isColleagueBack ? [] : group;
    const changes = group.flatMap((index) => changeFor(services, reader, kept[index] as KeptRow) ?? []);
    if (changes.length === 0) return [];
    try {
      services.store.transaction(() => {
        applyTransaction(services, userId, { id: null, changes }, { reader, bringsBack: true, batchId });
        for (const { table_name, id, value } of changes) {
          const fileId = table_name === 'files' ? id : table_name === 'patient_documents' && value?.file_id;
          if (fileId) services.objects.noteReturned(String(fileId));
        }
      });
      return group.some((index) => isEarly(services, kept[index] as KeptRow)) ? group : [];
    } catch (error) {
      if (error instanceof Refusal) return group;
      throw error;
    }
  });
  // Parents came first, and can't be deleted before what refers to them.
  for (const row of kept.toReversed()) deleteReturned(services, row, batchId);
  return refused;
};
