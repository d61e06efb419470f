/*
 * Offers op-sqlite's interface to the application and lets better-sqlite3 do the work. `install`
 * puts a proxy on the phone's global, and each `open` makes one connection that its functions
 * share. A statement passes through `run`, then `explained`, which words the errors, and comes
 * back either at once or by way of `later`, which defers it and tries again while the database is
 * busy. Arguments and results change engines at the proxy, so the code here handles Node's
 * objects, except for binary parameters.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import Database from 'better-sqlite3';
import { coreLibrary } from '../../../../apps/clinic/test/coreLibrary.ts';
import type { Host, Members } from './host.ts';

/**
 * Four folders up from this file's own is the root of the repository.
 */
const root = fileURLToPath(new URL('../../../..', import.meta.url));

/**
 * The phones' database is compiled with the application, with the settings of the `package.json` that op-sqlite looks
 * for: its `build.gradle` takes the one beside the folder `android`, its podspec the first one above the package
 * itself.
 */
const settingsFile = ({ system }: Host) =>
  join(root, system === 'android' ? 'apps/clinic/package.json' : 'package.json');
/**
 * Only a literal `true` switches text search on; without an `op-sqlite` section it is off.
 */
const hasTextSearch = (host: Host): boolean =>
  JSON.parse(readFileSync(settingsFile(host), 'utf8'))['op-sqlite']?.fts5 === true;

/**
 * The pause between two attempts. With the limit below, that makes at most about 6000 attempts for
 * one call.
 */
const BUSY_RETRY_MS = 5;
/** As PowerSync asks for. */
const BUSY_TIMEOUT_MS = 30_000;
const isBusy = (error: unknown) => error instanceof Error && 'code' in error && error.code === 'SQLITE_BUSY';

type Value = string | number | boolean | null | undefined | ArrayBuffer | ArrayBufferView;
type RawResult = { columnNames: string[]; rawRows: unknown[][]; rowsAffected: number; insertId?: number };
/**
 * Spread into each result, whose empty lists are therefore these same arrays: nobody may change
 * them in place.
 */
const NOTHING: RawResult = { columnNames: [], rawRows: [], rowsAffected: 0 };

/**
 * better-sqlite3 binds neither booleans nor `undefined`, so `true` becomes 1 and `undefined`
 * becomes `null`. Binary values are told apart by their `buffer` property, as `instanceof` fails
 * for those of the phone's engine. Of a view, only its own window is stored, not the whole buffer
 * behind it.
 */
const toDatabase = (value: Value) => {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value !== 'object' || value === null) return value ?? null;
  return 'buffer' in value ? Buffer.from(value.buffer, value.byteOffset, value.byteLength) : Buffer.from(value);
};
/**
 * Copied first, because a Node `Buffer` can be a slice of a larger pool, whose `buffer` would hold
 * foreign bytes too.
 */
const fromDatabase = (value: unknown) => (Buffer.isBuffer(value) ? new Uint8Array(value).buffer : value);

/** op-sqlite's native part: SQLite itself, with PowerSync's extension. Each phone has its databases in its folder. */
const makeDatabases = (host: Host): Members => {
  const isSearchable = hasTextSearch(host);
  const folder = join(host.folder, 'databases');
  mkdirSync(folder, { recursive: true });

  const open = ({
    name,
    location = folder,
    readOnly = false,
  }: {
    name: string;
    location?: string;
    readOnly?: boolean;
  }) => {
    const path = join(location, name);
    // It can't wait for another connection: all of them are in this thread.
    const sqlite = new Database(path, { readonly: readOnly, timeout: 0 });

    const run = (sql: string, parameters: Value[] = []): RawResult => {
      // better-sqlite3 has FTS5 built in, so a phone without it has to be imitated by looking at
      // the statement's text.
      if (!isSearchable && /\busing fts5\b/i.test(sql)) throw new Error('no such module: fts5');
      const statement = sqlite.prepare<unknown[], unknown[]>(sql);
      const values = Array.from(parameters, toDatabase);
      // `reader` tells whether a statement returns rows. An `INSERT … RETURNING` does, so it takes
      // the path below and reports 0 affected rows and no `insertId`.
      if (!statement.reader) {
        const { changes, lastInsertRowid } = statement.run(...values);
        return { ...NOTHING, rowsAffected: changes, insertId: Number(lastInsertRowid) };
      }
      // Rows come as arrays, so two columns of the same name both survive here.
      const rawRows = statement.raw().all(...values) as unknown[][];
      return {
        ...NOTHING,
        columnNames: statement.columns().map(({ name: column }) => column),
        rawRows: rawRows.map((row) => row.map(fromDatabase)),
      };
    };
    const explained = (sql: string, parameters?: Value[]) => {
      try {
        return run(sql, parameters);
      } catch (error) {
        // Passed on unchanged: the new error below has no `code`, and `later` could no longer tell
        // that it should try again.
        if (isBusy(error)) throw error;
        throw new Error(`[op-sqlite] sqlite query error: ${(error as Error).message}: ${sql}`);
      }
    };
    // Replaces the raw lists by objects. Where two columns share a name, the later one wins:
    // columns `id`, `id` with 1, 2 give `{ id: 2 }`.
    const withRows = ({ columnNames, rawRows, ...result }: RawResult) => ({
      ...result,
      rows: rawRows.map((row) => Object.fromEntries(row.map((value, index) => [columnNames[index], value]))),
    });

    /** On phones, this work has a thread of its own: what the application does next comes first. */
    const later = <Result>(work: () => Result) =>
      new Promise<Result>((resolve, reject) => {
        // The limit counts from the call, not from the first attempt.
        const begun = Date.now();
        const attempt = () => {
          try {
            resolve(work());
          } catch (error) {
            // The pause goes through a timer, which frees the thread for the connection that holds
            // the lock. Each attempt runs `work` again from its start.
            if (isBusy(error) && Date.now() - begun < BUSY_TIMEOUT_MS) setTimeout(attempt, BUSY_RETRY_MS);
            else reject(error);
          }
        };
        setImmediate(attempt);
      });

    return {
      execute: (sql: string, parameters?: Value[]) => later(() => withRows(explained(sql, parameters))),
      // Can't wait without blocking the thread, so a busy database fails at once.
      executeSync: (sql: string, parameters?: Value[]) => withRows(explained(sql, parameters)),
      executeRaw: (sql: string, parameters?: Value[]) => later(() => explained(sql, parameters)),
      executeRawSync: explained,
      // The commands run in order, with nothing else in between, and the first failure ends the
      // batch. Counts of 1, 0 and 3 give 4.
      executeBatch: (commands: [string, Value[]?][]) =>
        later(() => {
          const affected = Array.from(commands, ([sql, parameters]) => explained(sql, parameters).rowsAffected);
          return { rowsAffected: affected.reduce((sum, count) => sum + count, 0) };
        }),
      // The name is ignored: the library is the one that `coreLibrary` finds, and only the entry
      // point is the caller's.
      loadExtension: (_name: string, entryPoint: string) => {
        // @ts-expect-error: the types lack the entry point's name
        sqlite.loadExtension(coreLibrary(), entryPoint);
      },
      close: () => void sqlite.close(),
      // Closes before it removes, then takes SQLite's write-ahead log and shared-memory file
      // along. `force` allows for those two being absent; a missing database itself is an error.
      delete: () => {
        sqlite.close();
        if (!existsSync(path)) throw new Error(`op-sqlite: db file not found:${path}`);
        for (const ending of ['', '-wal', '-shm']) rmSync(path + ending, { force: true });
      },
      getDbPath: () => path,
      flushPendingReactiveQueries: async () => {},
    };
  };
  return { open, isSQLCipher: () => false, isLibsql: () => false, isTurso: () => false, isIOSEmbedded: () => false };
};

export const databaseModules = (host: Host): Record<string, Members> => ({
  OPSQLite: {
    getConstants: () => ({}),
    install: () => {
      // `toPhone` wraps the functions, so that what they return, and what they throw, is made anew
      // in the phone's engine.
      host.global.__OPSQLiteProxy = host.toPhone(makeDatabases(host));
      return true;
    },
    getDylibPath: () => 'powersync-sqlite-core',
  },
  // Asked for an older place of databases, which no phone here has.
  ...(host.system === 'android' && { NativePowerSyncHelper: { resolveDefaultDatabaseLocation: () => null } }),
});
