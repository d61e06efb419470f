import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { WrongSetting } from './publicSettings.ts';

/**
 * Lets only one server at a time work with a folder, whatever their ports are: each would take the other's work for that
 * of a restored server, and remind patients again. Returns what lets go of it. The system does so too when the process
 * dies.
 */
export const holdFolder = (dataDir: string): (() => void) => {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const lock = new Database(join(dataDir, 'quorvelane.db-server'), { timeout: 0 });
  try {
    // Nothing is ever written there.
    lock.pragma('journal_mode = memory');
    lock.exec('begin exclusive');
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    throw new WrongSetting(
      `Another Quorvelane works with the data in ${dataDir}. End that program, or choose another folder with DATA_DIR.`,
    );
  }
  return () => void lock.close();
};
