import type { CommonPowerSyncDatabase } from '@powersync/common';
import { persistedUser$ } from '#/library/storage/persisted';
import { FORMER_STARTS } from '#/library/storage/userMemory';

const ASKED_ABOUT = 20;

/**
 * The starts of the server that this device has met. They stand in its database, so that they are never older than the
 * rows beside them: a browser stores its small values up to 20 seconds later, and after a power cut the device would
 * know rows of a run of which it has never heard, as if the server had lost that run.
 *
 * The table isn't among those of the schema: a tab with an earlier build, which lacks it, would remove it.
 */
export const metStartsOf = (database: CommonPowerSyncDatabase, userId: string) => {
  /** Where earlier builds keep them. A tab with one may be open, and connect in turn with this one. */
  const former$ = persistedUser$<string[]>(userId, FORMER_STARTS, []);
  /** Whoever signs out asks for it again, and must not wait for a first download, which holds the database for long. */
  let current = '';

  /**
   * Notes a start before anything of its run arrives. If it is a new one, `compare` first gets those that were met
   * before, the last one first. What it throws is thrown, and it is called again the next time.
   */
  return async (start: string, compare: (known: string[]) => Promise<void>): Promise<void> => {
    if (start === current) return;
    await database.execute(
      'CREATE TABLE IF NOT EXISTS met_starts (number INTEGER PRIMARY KEY, id TEXT NOT NULL UNIQUE)',
    );
    const rows = await database.getAll<{ id: string }>('SELECT id FROM met_starts ORDER BY number DESC');
    const own = rows.map(({ id }) => id);
    // A token of an earlier run may arrive late; the server takes it no more.
    if (own.includes(start)) {
      current = start;
      return;
    }
    const known = [...former$.peek().filter((id) => !own.includes(id)), ...own];
    if (known.length > 0 && !known.includes(start)) await compare(known.slice(0, ASKED_ABOUT));
    const met = [start, ...known.filter((id) => id !== start)];
    await database.execute('INSERT OR IGNORE INTO met_starts (id) SELECT value FROM json_each(?)', [
      JSON.stringify([...met].reverse()),
    ]);
    former$.set(met.slice(0, ASKED_ABOUT));
    current = start;
  };
};
