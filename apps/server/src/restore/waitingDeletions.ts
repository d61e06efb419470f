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
  const select = sqlite.prepare<[], Stored>('select user_id, client_db_id, gap, save from waiting_deletions');
  return {
    add: ({ user_id, client_db_id, gap, save }: WaitingDeletion): void =>
      void insert.run(user_id, client_db_id, JSON.stringify(save), gap, new Date().toISOString()),
    remove: ({ user_id, client_db_id, save }: WaitingDeletion): void =>
      void remove.run(user_id, client_db_id, JSON.stringify(save)),
    list: (): WaitingDeletion[] => select.all().map((stored) => ({ ...stored, save: JSON.parse(stored.save) })),
  };
});
