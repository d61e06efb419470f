import { DAY_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

/** A device that was off for longer brings deleted rows back. */
const KEPT_DAYS = 90;

type Deletion = { user_id: string; deleted_at: string };

/** Stands in the place of a user for what the server itself saw being deleted. */
const SEEN_HERE = '';

/** When a row was changed last, as it says itself. */
export const changedAt = (row: Record<string, unknown>): string => String(row.updated_at ?? row.created_at ?? '');

/**
 * Remembers which rows were deleted. Once the server was restored from a copy, devices return what it lost, and one that
 * was off when a row was deleted still has it: a deleted payment would count again.
 */
export const deletedRowsOf = perStore(({ sqlite }) => {
  sqlite
    .prepare('delete from deleted_rows where deleted_at < ?')
    .run(new Date(Date.now() - KEPT_DAYS * DAY_MS).toISOString());
  const add = sqlite.prepare<[string, string, string, string]>(
    'insert or replace into deleted_rows (table_name, row_id, user_id, deleted_at) values (?, ?, ?, ?)',
  );
  const findAfter = sqlite.prepare<[string, string, string], Deletion>(
    'select user_id, deleted_at from deleted_rows where table_name = ? and row_id = ? and deleted_at >= ?',
  );
  return {
    note: (table: string, id: string, deletedAt = new Date().toISOString()): void =>
      void add.run(table, id, SEEN_HERE, deletedAt),
    /** For a row that the server lacked when a user's device said that they had deleted it. */
    noteClaim: (table: string, id: string, userId: string, deletedAt: string): void =>
      void add.run(table, id, userId, deletedAt),
    /** Whether a row was deleted here after its last change. */
    has: (table: string, id: string, row: Record<string, unknown>): boolean =>
      findAfter.all(table, id, changedAt(row)).some(({ user_id }) => user_id === SEEN_HERE),
    /** Who says that they deleted the row after its last change, and when. */
    claims: (table: string, id: string, row: Record<string, unknown>): Deletion[] =>
      findAfter.all(table, id, changedAt(row)).filter(({ user_id }) => user_id !== SEEN_HERE),
  };
});
