import { crc32 } from 'node:zlib';
import type { TableName } from '@quorvelane/domain/tables';
import type { Place } from './placesOf.ts';
import type { Store } from './store.ts';

export type Bucket = {
  id: number;
  name: string;
  scope: string;
  audience: string;
  priority: number;
  year: number | null;
  /** The sum of the numbers of all operations ever logged here, modulo 2^32. */
  checksum: number;
  operations: number;
  lastOperation: number;
};

const TWO_TO_THE_32 = 2 ** 32;

/** The operations that devices download, bucket by bucket, and where each row lies. */
export const makeSyncLog = ({ sqlite, databaseId }: Store) => {
  sqlite.exec(`
    create table if not exists sync_buckets (
      id integer primary key, name text not null unique, scope text not null, audience text not null,
      priority integer not null, year integer, checksum integer not null default 0,
      operations integer not null default 0, last_operation integer not null default 0
    ) strict;
    create index if not exists sync_buckets_scope on sync_buckets (scope);
    create table if not exists sync_operations (
      id integer primary key autoincrement, bucket_id integer not null, kind text not null,
      table_name text, row_id text, checksum integer not null, data text
    ) strict;
    create index if not exists sync_operations_bucket on sync_operations (bucket_id, id);
    create table if not exists sync_places (
      table_name text not null, row_id text not null, bucket_id integer not null,
      primary key (table_name, row_id, bucket_id)
    ) strict, without rowid;
  `);

  const findBucket = sqlite.prepare<[string], number>('select id from sync_buckets where name = ?').pluck();
  const addBucket = sqlite.prepare(
    'insert into sync_buckets (name, scope, audience, priority, year) values (@name, @scope, @audience, @priority, @year)',
  );
  const addOperation = sqlite.prepare(
    'insert into sync_operations (bucket_id, kind, table_name, row_id, checksum, data) values (?, ?, ?, ?, ?, ?)',
  );
  const countOperation = sqlite.prepare(
    `update sync_buckets set checksum = (checksum + ?) % ${TWO_TO_THE_32}, operations = operations + 1, last_operation = ? where id = ?`,
  );
  const findPlaces = sqlite
    .prepare<[string, string], number>('select bucket_id from sync_places where table_name = ? and row_id = ?')
    .pluck();
  const addPlace = sqlite.prepare('insert into sync_places values (?, ?, ?)');
  const removePlace = sqlite.prepare('delete from sync_places where table_name = ? and row_id = ? and bucket_id = ?');

  const bucketIdOf = ({ scope, audience, priority, year }: Place) => {
    const name = [databaseId, scope, audience, priority, ...(year ? [year] : [])].join('/');
    return findBucket.get(name) ?? Number(addBucket.run({ name, scope, audience, priority, year }).lastInsertRowid);
  };

  const log = (bucketId: number, kind: 'PUT' | 'REMOVE', table: TableName, rowId: string, data: string | null) => {
    const checksum = crc32(`${kind}${table}${rowId}${data ?? ''}`);
    const { lastInsertRowid } = addOperation.run(bucketId, kind, table, rowId, checksum, data);
    countOperation.run(checksum, lastInsertRowid, bucketId);
  };

  return {
    /** Where a row lies now, as ids of buckets. */
    placesOf: (table: TableName, rowId: string) => findPlaces.all(table, rowId),
    /** Puts the row's new data into its buckets and takes it out of those that it left; true when it moved. */
    put: (table: TableName, rowId: string, data: string, places: readonly Place[]): boolean => {
      const before = findPlaces.all(table, rowId);
      const after = places.map(bucketIdOf);
      for (const id of after) {
        log(id, 'PUT', table, rowId, data);
        if (!before.includes(id)) addPlace.run(table, rowId, id);
      }
      const left = before.filter((id) => !after.includes(id));
      for (const id of left) {
        log(id, 'REMOVE', table, rowId, null);
        removePlace.run(table, rowId, id);
      }
      return left.length > 0 || after.length > before.length;
    },
    remove: (table: TableName, rowId: string) => {
      for (const id of findPlaces.all(table, rowId)) {
        log(id, 'REMOVE', table, rowId, null);
        removePlace.run(table, rowId, id);
      }
    },
  };
};

export type SyncLog = ReturnType<typeof makeSyncLog>;
