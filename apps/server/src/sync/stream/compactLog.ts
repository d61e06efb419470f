import type { Store } from '../../store/store.ts';

/** Logs shorter than this, or not yet twice as long as what lives in them, stay as they are. */
const WORTHWHILE_OPERATIONS = 1000;

/**
 * Forgets the data of rows that have changed since or are gone, and the oldest operations altogether where
 * nothing of them lives. The numbers that devices add up stay the same, so none of them notices. Only before
 * any device is served: a download under way could meet a row that is not there yet.
 */
export const compactLog = ({ sqlite, transaction }: Store) => {
  const buckets = sqlite
    .prepare<[number], number>(
      `select id from sync_buckets as bucket where operations > ?
       and operations > 2 * (select count(*) from sync_places where bucket_id = bucket.id)`,
    )
    .pluck()
    .all(WORTHWHILE_OPERATIONS);
  const forgetData = sqlite.prepare(
    `update sync_operations as old set kind = 'REMOVE', data = null
     where bucket_id = @id and kind = 'PUT' and id < (
       select max(id) from sync_operations where bucket_id = @id and table_name = old.table_name and row_id = old.row_id
     )`,
  );
  const selectDead = sqlite.prepare<[number, number], { last: number; count: number; checksum: number }>(
    `select max(id) as last, count(*) as count, sum(checksum) % 4294967296 as checksum from sync_operations
     where bucket_id = ? and id < coalesce(
       (select min(id) from sync_operations where bucket_id = ? and kind = 'PUT'), 9007199254740991)`,
  );
  const removeDead = sqlite.prepare('delete from sync_operations where bucket_id = ? and id < ?');
  const clear = sqlite.prepare(
    "update sync_operations set kind = 'CLEAR', table_name = null, row_id = null, data = null, checksum = ? where id = ?",
  );
  const setCount = sqlite.prepare(
    'update sync_buckets set operations = (select count(*) from sync_operations where bucket_id = @id) where id = @id',
  );

  sqlite.exec('create index if not exists sync_operations_row on sync_operations (bucket_id, table_name, row_id, id)');
  for (const id of buckets) {
    transaction(() => {
      forgetData.run({ id });
      const dead = selectDead.get(id, id);
      if (dead && dead.count > 1) {
        removeDead.run(id, dead.last);
        clear.run(dead.checksum, dead.last);
      }
      setCount.run({ id });
    });
  }
};
