import { randomUUID } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { updateTables } from './steps/updateTables.ts';

export type Store = {
  sqlite: Database.Database;
  /** A random id, made with the database. Devices notice by it that the server has a new database. */
  databaseId: string;
  /**
   * Runs `work` in a transaction. A call within another becomes a savepoint: it is committed with the outer one, and
   * when it fails, only its own part is rolled back.
   */
  transaction<T>(work: () => T): T;
  /**
   * Runs `work`, whose commits don't wait for the disk: a power cut may undo them, but no others. Not inside a
   * transaction.
   */
  aheadOfDisk<T>(work: () => T): T;
  /** Calls `finish` at the end of each outermost `transaction`, as its last part. */
  beforeCommit(finish: () => void): void;
  /** Calls `listener` after each outermost commit of `transaction`; returns the remover. */
  afterCommit(listener: () => void): () => void;
  /** The value kept under this name in the database, made at the first call. */
  remember(name: string, make: () => string): string;
  /** Keeps this value under the name from now on; false when it was there already. */
  replace(name: string, value: string): boolean;
  close(): void;
};

/** SQLite's number for "NORMAL": only moving the log into the database waits for the disk. */
const SYNC_NORMAL = 1;

export const openStore = (dataDir: string): Store => {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const sqlite = new Database(join(dataDir, 'quorvelane.db'));
  sqlite.pragma('journal_mode = WAL');
  // A device forgets a change once the server has confirmed it, so a power cut must not lose it here.
  sqlite.pragma('synchronous = FULL');
  updateTables(sqlite);

  const listeners = new Set<() => void>();
  const lastParts: (() => void)[] = [];

  const transaction = <T>(work: () => T): T => {
    const isOutermost = !sqlite.inTransaction;
    const whole = () => {
      const done = work();
      if (isOutermost) for (const finish of lastParts) finish();
      return done;
    };
    const result = sqlite.transaction(whole).immediate();
    if (isOutermost) {
      for (const listener of [...listeners]) {
        try {
          listener();
        } catch (error) {
          console.error('After a commit:', error);
        }
      }
    }
    return result;
  };

  const remember = (name: string, make: () => string) =>
    transaction(() => {
      const known = sqlite
        .prepare<[string], string>('select value from server_values where name = ?')
        .pluck()
        .get(name);
      if (known !== undefined) return known;
      const value = make();
      sqlite.prepare('insert into server_values values (?, ?)').run(name, value);
      return value;
    });

  return {
    sqlite,
    databaseId: remember('database_id', randomUUID),
    transaction,
    aheadOfDisk: (work) => {
      const usual = Number(sqlite.pragma('synchronous', { simple: true }));
      sqlite.pragma(`synchronous = ${Math.min(usual, SYNC_NORMAL)}`);
      try {
        return work();
      } finally {
        sqlite.pragma(`synchronous = ${usual}`);
      }
    },
    beforeCommit: (finish) => void lastParts.push(finish),
    afterCommit: (listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    remember,
    replace: (name, value) =>
      sqlite
        .prepare(
          `insert into server_values values (?, ?)
           on conflict (name) do update set value = excluded.value where value <> excluded.value`,
        )
        .run(name, value).changes > 0,
    close: () => void sqlite.close(),
  };
};
