import { DAY_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

/** Whose device hasn't come back by then, won't. */
const KEPT_DAYS = 90;

/**
 * A row that its user has deleted on a device, the number of that change in the device's queue, and when the server had
 * taken it. Earlier builds don't tell the time.
 */
export type SentDeletion = { table_name: string; row_id: string; client_change_id: number; sent_at?: string };

/** What was deleted together on one device, and the last operation that this device has in common with the server. */
type WaitingDeletion = { user_id: string; client_db_id: string; gap: number; save: readonly SentDeletion[] };
type Stored = Omit<WaitingDeletion, 'save'> & { save: string };

/** Deletions that a restored server can't repeat yet, since a colleague's device has to repeat another one first. */
export const waitingDeletionsOf = perStore(({ sqlite }) => {
  sqlite
    .prepare('delete from waiting_deletions where noted_at < ?')
    .run(new Date(Date.now() - KEPT_DAYS * DAY_MS).toISOString());
  const insert = sqlite.prepare<[string, string, string, number, string]>(
    'insert or ignore into waiting_deletions (user_id, client_db_id, save, gap, noted_at) values (?, ?, ?, ?, ?)',
  );
  const remove = sqlite.prepare<[string, string, string]>(
    'delete from waiting_deletions where user_id = ? and client_db_id = ? and save = ?',
  );
  const selectNext = sqlite.prepare<[string, string, string], Stored>(`
    select user_id, client_db_id, gap, save from waiting_deletions
    where (user_id, client_db_id, save) > (?, ?, ?) order by user_id, client_db_id, save limit 1
  `);
  return {
    add: ({ user_id, client_db_id, gap, save }: WaitingDeletion): void =>
      void insert.run(user_id, client_db_id, JSON.stringify(save), gap, new Date().toISOString()),
    remove: ({ user_id, client_db_id, save }: WaitingDeletion): void =>
      void remove.run(user_id, client_db_id, JSON.stringify(save)),
    /** Reads one after the other: there may be thousands, and some may be removed meanwhile. */
    *each(): Generator<WaitingDeletion> {
      for (
        let next = selectNext.get('', '', '');
        next;
        next = selectNext.get(next.user_id, next.client_db_id, next.save)
      )
        yield { ...next, save: JSON.parse(next.save) };
    },
  };
});
