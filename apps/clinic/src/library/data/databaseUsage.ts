import type { CommonPowerSyncDatabase } from '@powersync/common';

export const DatabaseUsageKind = {
  Synced: 'synced',
  Local: 'local',
  SyncEngine: 'sync_engine',
  SearchIndex: 'search_index',
  Other: 'other',
} as const;
export type DatabaseUsageKind = (typeof DatabaseUsageKind)[keyof typeof DatabaseUsageKind];

export type TableUsage = {
  table: string;
  /** The application's own name of a synced or local table. */
  entity: string | null;
  kind: DatabaseUsageKind;
  bytes: number;
  /** The number of rows; null unless the size was estimated from them. */
  rows: number | null;
};

export type DatabaseUsage = {
  /** Largest first. */
  tables: TableUsage[];
  fileBytes: number | null;
  freeBytes: number | null;
  precision: 'exact' | 'logical';
};

type Database = Pick<CommonPowerSyncDatabase, 'getAll'>;

const LOCAL_PREFIX = 'ps_data_local__';
const SYNCED_PREFIX = 'ps_data__';

export const classifyTable = (name: string): Pick<TableUsage, 'kind' | 'entity'> => {
  if (name.startsWith(LOCAL_PREFIX)) return { kind: DatabaseUsageKind.Local, entity: name.slice(LOCAL_PREFIX.length) };
  if (name.startsWith(SYNCED_PREFIX)) {
    return { kind: DatabaseUsageKind.Synced, entity: name.slice(SYNCED_PREFIX.length) };
  }
  if (name.startsWith('fts_')) return { kind: DatabaseUsageKind.SearchIndex, entity: null };
  if (name.startsWith('ps_')) return { kind: DatabaseUsageKind.SyncEngine, entity: null };
  return { kind: DatabaseUsageKind.Other, entity: null };
};

/** Lists the columns of all tables. Views and virtual tables are left out, since they store nothing themselves. */
const LIST_COLUMNS = `SELECT tables.name, wr AS lacksRowid, columns.name AS "column"
  FROM pragma_table_list AS tables, pragma_table_info(tables.name) AS columns
  WHERE tables.schema = 'main' AND tables.type IN ('table', 'shadow') AND tables.name NOT LIKE 'sqlite!_%' ESCAPE '!'`;

const quoteIdentifier = (name: string) => `"${name.replaceAll('"', '""')}"`;

/** The bytes of the file that belong to no measured table. */
export const unaccountedBytes = ({ fileBytes, tables }: DatabaseUsage) =>
  fileBytes === null ? 0 : Math.max(0, fileBytes - tables.reduce((sum, { bytes }) => sum + bytes, 0));

/** A measurement that fails counts as missing: the report shows what could be measured. */
const attempt = <Row>(database: Database, sql: string): Promise<Row[] | null> =>
  database.getAll<Row>(sql).catch(() => null);

const pragmaNumber = async (database: Database, name: string) => {
  const [row] = (await attempt<Record<string, unknown>>(database, `PRAGMA ${name}`)) ?? [];
  const value = row && Object.values(row)[0];
  return typeof value === 'number' ? value : null;
};

type Size = Pick<TableUsage, 'bytes' | 'rows'>;
type Sum = { rowCount: number; bytes: number | null; last?: number };

/** The exact size of a table; null where SQLite was built without `dbstat`. */
const countPages = async (database: Database, name: string): Promise<Size | null> => {
  const sql = `SELECT SUM(pgsize) AS bytes FROM dbstat WHERE aggregate = TRUE AND name = '${name.replaceAll("'", "''")}'`;
  const [size] = (await attempt<Pick<Sum, 'bytes'>>(database, sql)) ?? [];
  return size ? { bytes: size.bytes ?? 0, rows: null } : null;
};

/** The time that one step of `addUp` should take. */
const STEP_MS = 20;
const FEWEST_ROWS = 500;
const MOST_ROWS = 20_000;

/**
 * Estimates a table's size by adding up the lengths of its values. That takes seconds for the largest, and would hold
 * up all queries of the screens. So it reads in steps, of as many rows as this device reads in a short time.
 *
 * The newest rows come first: a download ends with the thumbnails of documents, each of which takes as long as forty
 * other rows. In the other order, a step of many rows would suddenly meet thumbnails, and take too long.
 */
const addUp = async (
  database: Database,
  name: string,
  columns: readonly string[],
  lacksRowid: boolean,
): Promise<Size> => {
  const lengths = columns.map((column) => `IFNULL(octet_length(${quoteIdentifier(column)}), 0)`).join(' + ');
  const sumOf = async (place: string, end: string) => {
    const rows = `SELECT ${place} AS place, ${lengths} AS bytes FROM ${quoteIdentifier(name)} ${end}`;
    const sql = `SELECT COUNT(*) AS rowCount, SUM(bytes) AS bytes, MIN(place) AS last FROM (${rows})`;
    return (await attempt<Sum>(database, sql))?.[0];
  };
  const total = { bytes: 0, rows: 0 };
  let last = Number.MAX_SAFE_INTEGER;
  let limit = FEWEST_ROWS;
  for (;;) {
    const startedAt = performance.now();
    const step = await (lacksRowid
      ? sumOf('NULL', '')
      : sumOf('rowid', `WHERE rowid < ${last} ORDER BY rowid DESC LIMIT ${limit}`));
    if (!step) return { bytes: 0, rows: null };
    total.bytes += step.bytes ?? 0;
    total.rows += step.rowCount;
    if (lacksRowid || step.rowCount < limit) return total;
    last = step.last ?? last;
    const inTime = Math.round((limit * STEP_MS) / (performance.now() - startedAt));
    limit = Math.min(MOST_ROWS, Math.max(FEWEST_ROWS, inTime));
  }
};

/** The size of the local database, table by table. */
export const collectDatabaseUsage = async (database: Database): Promise<DatabaseUsage> => {
  const [columns, pageCount, pageSize, freePages] = await Promise.all([
    attempt<{ name: string; lacksRowid: number; column: string }>(database, LIST_COLUMNS),
    pragmaNumber(database, 'page_count'),
    pragmaNumber(database, 'page_size'),
    pragmaNumber(database, 'freelist_count'),
  ]);
  const known = new Map<string, { columns: string[]; lacksRowid: boolean }>();
  for (const { name, lacksRowid, column } of columns ?? []) {
    known.set(name, { lacksRowid: lacksRowid === 1, columns: [...(known.get(name)?.columns ?? []), column] });
  }
  const knowsPages = (await attempt(database, 'SELECT name FROM dbstat LIMIT 0')) !== null;
  const tables: TableUsage[] = [];
  for (const [name, { columns, lacksRowid }] of known) {
    const size =
      (knowsPages && (await countPages(database, name))) || (await addUp(database, name, columns, lacksRowid));
    tables.push({ table: name, ...classifyTable(name), ...size });
  }
  const inBytes = (pages: number | null) => (pages === null || pageSize === null ? null : pages * pageSize);
  return {
    tables: tables.sort((a, b) => b.bytes - a.bytes),
    fileBytes: inBytes(pageCount),
    freeBytes: inBytes(freePages),
    precision: knowsPages ? 'exact' : 'logical',
  };
};
