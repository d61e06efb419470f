import type { CommonPowerSyncDatabase, LockContext, Schema } from '@powersync/common';
import { FTS_TABLES, type FtsDefinition, ftsIndexName, ftsSourceTable } from '@quorvelane/domain/ftsTables';
import { makeMutex } from '@quorvelane/domain/makeMutex';
import { describe } from '@quorvelane/domain/tables';
import { createLogger } from '#/library/logging/createLogger';
import { haveArrived } from '../haveArrived';
import { ofSystem } from '../ofSystem';
import { ftsSql } from './ftsSql';
import { missingIndexes } from './indexMatches';
import { keepUnchangedRows } from './keepUnchangedRows';

type System = { powersync: CommonPowerSyncDatabase | null };

const logger = createLogger('PowerSync');

const CREATE_VERSIONS =
  'CREATE TABLE IF NOT EXISTS fts_versions (table_name TEXT PRIMARY KEY, version INTEGER NOT NULL)';

const storageTableOf = (schema: Schema, definition: FtsDefinition) => {
  const table = schema.tables.find(({ name }) => name === ftsSourceTable(definition));
  if (!table) throw new Error(`No table to index: ${ftsSourceTable(definition)}`);
  return table.internalName;
};

/**
 * Whether a search gets an answer, by a word that hardly any text holds. An index can be there and fail all the same:
 * its file is damaged, or this build's SQLite has no full-text search. Then every save of its rows fails, too.
 */
const canSearch = async (database: Pick<LockContext, 'get'>, definitions: readonly FtsDefinition[]) => {
  const answers = definitions
    .map(ftsIndexName)
    .map((index) => `(SELECT rowid FROM ${index} WHERE ${index} MATCH 'qqq' LIMIT 1)`);
  return database.get(`SELECT ${answers.join(', ')}`).then(
    () => true,
    () => false,
  );
};

const runAll = async (tx: LockContext, statements: readonly string[]) => {
  for (const statement of statements) await tx.execute(statement);
};

const setUpIndex = async (tx: LockContext, definition: FtsDefinition, storageTable: string) => {
  const index = ftsIndexName(definition);
  const sql = ftsSql(definition, storageTable);

  const stored = await tx.getOptional<{ version: number }>('SELECT version FROM fts_versions WHERE table_name = ?', [
    index,
  ]);
  if ((stored?.version ?? 0) !== definition.version || !(await canSearch(tx, [definition]))) {
    await runAll(tx, sql.drop);
    await tx.execute('INSERT OR REPLACE INTO fts_versions (table_name, version) VALUES (?, ?)', [
      index,
      definition.version,
    ]);
  }
  const { n } = await tx.get<{ n: number }>(
    'SELECT count(*) AS n FROM sqlite_master WHERE name IN (?, ?, ?, ?)',
    sql.objects,
  );
  await runAll(tx, sql.createIndex);
  if (n < sql.objects.length) {
    await runAll(tx, sql.refill);
    // Live queries watch the rows' table, not the index: an update without effect makes an open search run again.
    await tx.execute(`UPDATE ${storageTable} SET data = data WHERE rowid = (SELECT min(rowid) FROM ${storageTable})`);
  }
  await runAll(tx, sql.createTriggers);
};

/** Disables indexes that don't work: searches then read all rows, and saves no longer fail. The next start retries. */
const doWithout = async (
  database: CommonPowerSyncDatabase,
  definitions: readonly FtsDefinition[],
  error: unknown,
): Promise<void> => {
  const indexes = definitions.map(ftsIndexName);
  for (const index of indexes) missingIndexes.add(index);
  await database.writeTransaction(async (tx) => {
    for (const definition of definitions) {
      await runAll(tx, ftsSql(definition, storageTableOf(database.schema, definition)).doWithout);
    }
  });
  // Logged only now: where a sign-out has closed the database, the transaction fails as well, and nothing is wrong.
  logger.error(`Searches are slow, without ${indexes.join(', ')}`, error);
};

/**
 * Creates the search indexes without triggers on a new device: a search finds nothing yet, but does not fail. With
 * triggers, each downloaded row would need another write, and a large clinic's first patients would take five times as
 * long. `configureFts` fills the indexes once the rows are there.
 */
const createEmptyFts = async ({ powersync }: System): Promise<void> => {
  if (!powersync) throw new Error('The database is not open');
  const creating = powersync.writeTransaction(async (tx) => {
    for (const definition of FTS_TABLES) {
      await runAll(tx, ftsSql(definition, storageTableOf(powersync.schema, definition)).createIndex);
    }
  });
  missingIndexes.clear();
  await creating.catch((error) => doWithout(powersync, FTS_TABLES, error));
};

/** The stages of the first download after which indexes are built: first those of patients, then all others. */
const SEARCHED_PRIORITIES = [1, 3] as const;
type Priority = (typeof SEARCHED_PRIORITIES)[number];

const searchedWith = (priority: Priority) =>
  FTS_TABLES.filter((definition) => priority === 3 || describe(ftsSourceTable(definition)).priority === priority);

/** Whether all indexes are intact, as at almost every start. It only reads, since the write lock costs far more. */
const isIntact = async (database: CommonPowerSyncDatabase, definitions: readonly FtsDefinition[]) => {
  const objects = definitions.flatMap(
    (definition) => ftsSql(definition, storageTableOf(database.schema, definition)).objects,
  );
  const { n } = await database.get<{ n: number }>(
    `SELECT count(*) AS n FROM sqlite_master WHERE name IN (SELECT value FROM json_each(?)) OR name = 'fts_versions'`,
    [JSON.stringify(objects)],
  );
  if (n <= objects.length) return false;
  const stored = await database.getAll<{ table_name: string; version: number }>('SELECT * FROM fts_versions');
  const versions = new Map(stored.map(({ table_name, version }) => [table_name, version]));
  const isCurrent = definitions.every((definition) => versions.get(ftsIndexName(definition)) === definition.version);
  return isCurrent && canSearch(database, definitions);
};

const setUpAll = async (database: CommonPowerSyncDatabase, definitions: readonly FtsDefinition[]) => {
  await keepUnchangedRows(database, [
    ...new Set(definitions.map((definition) => storageTableOf(database.schema, definition))),
  ]);
  for (const definition of definitions) missingIndexes.delete(ftsIndexName(definition));
  if (await isIntact(database, definitions)) return;
  await database.writeTransaction(async (tx) => {
    await tx.execute(CREATE_VERSIONS);
    await tx.execute("UPDATE fts_versions SET table_name = 'fts_' || table_name WHERE table_name NOT GLOB 'fts_*'");
  });
  for (const definition of definitions) {
    const storageTable = storageTableOf(database.schema, definition);
    await database
      .writeTransaction((tx) => setUpIndex(tx, definition, storageTable))
      .catch((error) => doWithout(database, [definition], error));
  }
};

/** For each database by itself: one that a sign-out has closed in a browser may never answer. */
const inTurnOf = ofSystem(() => makeMutex());

/** Builds the search indexes that are missing or out of date; an intact one stays as it is. */
export const configureFts = async ({ powersync }: System, priority: Priority = 3): Promise<void> => {
  if (!powersync) throw new Error('The database is not open');
  await inTurnOf(powersync)(() => setUpAll(powersync, searchedWith(priority)));
};

/** Prepares the search indexes at each start. On a new device they are filled as soon as the rows are downloaded. */
export const prepareSearch = async (system: System, signal: AbortSignal): Promise<void> => {
  const { powersync } = system;
  if (!powersync) throw new Error('The database is not open');
  if (haveArrived(powersync.currentStatus, 3)) {
    await configureFts(system);
    return;
  }
  await createEmptyFts(system);
  for (const priority of SEARCHED_PRIORITIES) {
    void powersync
      .waitForStatus((status) => haveArrived(status, priority), signal)
      .then(() => (signal.aborted ? undefined : configureFts(system, priority)))
      .catch((error) => logger.warn('The search could not be filled', error));
  }
};
