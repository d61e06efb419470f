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
  /** Known only where sizes are estimated from the data. */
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

export const isIgnoredTable = (name: string) => name.startsWith('sqlite_');

const quoteIdentifier = (name: string) => `"${name.replaceAll('"', '""')}"`;

export const buildTableSizeQuery = (table: string, columns: readonly string[]) => {
  const rowBytes = columns.map((name) => `IFNULL(length(CAST(${quoteIdentifier(name)} AS BLOB)), 0)`).join(' + ');
  return `SELECT COUNT(*) AS row_count, IFNULL(SUM(${rowBytes || '0'}), 0) AS byte_count FROM ${quoteIdentifier(table)}`;
};

/** What the file holds beside the tables that were measured. */
export const unaccountedBytes = ({ fileBytes, tables }: DatabaseUsage) =>
  fileBytes === null ? 0 : Math.max(0, fileBytes - tables.reduce((sum, { bytes }) => sum + bytes, 0));

const toNumber = (value: unknown) => (typeof value === 'number' ? value : 0);

/** A measurement that fails counts as missing: the report shows what could be measured. */
const attempt = <Row>(database: Database, sql: string): Promise<Row[] | null> =>
  database.getAll<Row>(sql).catch(() => null);

const pragmaNumber = async (database: Database, name: string) => {
  const [row] = (await attempt<Record<string, unknown>>(database, `PRAGMA ${name}`)) ?? [];
  const value = row && Object.values(row)[0];
  return typeof value === 'number' ? value : null;
};

const tryDbstat = async (database: Database) => {
  const rows = await attempt<{ name: unknown; bytes: unknown }>(
    database,
    'SELECT name, SUM(pgsize) AS bytes FROM dbstat WHERE aggregate = TRUE GROUP BY name',
  );
  return rows?.length ? new Map(rows.map(({ name, bytes }) => [name, toNumber(bytes)])) : null;
};

const estimate = async (database: Database, table: string): Promise<Pick<TableUsage, 'bytes' | 'rows'>> => {
  const columns = (await attempt<{ name: unknown }>(database, `PRAGMA table_info(${quoteIdentifier(table)})`)) ?? [];
  const names = columns.map(({ name }) => name).filter((name) => typeof name === 'string');
  const [size] =
    (await attempt<{ byte_count: unknown; row_count: unknown }>(database, buildTableSizeQuery(table, names))) ?? [];
  return size ? { bytes: toNumber(size.byte_count), rows: toNumber(size.row_count) } : { bytes: 0, rows: null };
};

/** How much room the local database takes, table by table. */
export const collectDatabaseUsage = async (database: Database): Promise<DatabaseUsage> => {
  const [catalogue, pageCount, pageSize, freePages] = await Promise.all([
    attempt<{ name: unknown }>(database, "SELECT name FROM sqlite_master WHERE type = 'table'"),
    pragmaNumber(database, 'page_count'),
    pragmaNumber(database, 'page_size'),
    pragmaNumber(database, 'freelist_count'),
  ]);
  const exactSizes = await tryDbstat(database);
  const tables: TableUsage[] = [];
  for (const { name } of catalogue ?? []) {
    if (typeof name !== 'string' || isIgnoredTable(name)) continue;
    const size = exactSizes ? { bytes: exactSizes.get(name) ?? 0, rows: null } : await estimate(database, name);
    tables.push({ table: name, ...classifyTable(name), ...size });
  }
  const inBytes = (pages: number | null) => (pages === null || pageSize === null ? null : pages * pageSize);
  return {
    tables: tables.sort((a, b) => b.bytes - a.bytes),
    fileBytes: inBytes(pageCount),
    freeBytes: inBytes(freePages),
    precision: exactSizes ? 'exact' : 'logical',
  };
};
