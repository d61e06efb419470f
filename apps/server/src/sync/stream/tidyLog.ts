import { setImmediate } from 'node:timers/promises';
import { perStore } from '../../store/perStore.ts';
import { scopeNewsOf } from '../../store/scopeNews.ts';
import { CHECKSUM_RANGE, syncLogOf } from '../../store/syncLog.ts';

/** Shorter logs, and those with no more dead operations than living ones, stay as they are. */
const WORTHWHILE_OPERATIONS = 1000;
/** Operations changed in one transaction: the event loop is blocked meanwhile, and with it everybody else. */
const STEP = { forgotten: 20_000, repeated: 2000 } as const;

type Repeated = { id: number; bucketId: number; table: string; rowId: string; data: string };

/**
 * Compacts one bucket's log a little. If its oldest operations are all obsolete, a single one replaces them, which
 * tells devices to clear the bucket and begin anew. Otherwise the rows that still depend on them are logged again, at
 * the end. The checksum that devices compare stays right. Returns false when there is nothing to do.
 */
const tidierOf = perStore((store) => {
  const { sqlite, transaction } = store;
  const log = syncLogOf(store);
  const news = scopeNewsOf(store);
  const selectBucket = sqlite
    .prepare<[number], number>('select id from sync_buckets where operations > 2 * living + ? limit 1')
    .pluck();
  const selectDead = sqlite.prepare<
    { id: number; limit: number },
    { last: number; count: number; checksum: number; bytes: number }
  >(
    `select max(id) as last, count(*) as count, sum(checksum) % ${CHECKSUM_RANGE} as checksum,
       sum(bytes) as bytes from (
       select id, checksum, coalesce(octet_length(data), 0) as bytes from sync_operations where bucket_id = @id and id < coalesce(
         (select id from sync_operations where bucket_id = @id and is_living = 1 order by id limit 1),
         ${Number.MAX_SAFE_INTEGER}
       ) order by id limit @limit
     )`,
  );
  const removeDead = sqlite.prepare('delete from sync_operations where bucket_id = ? and id < ?');
  const clear = sqlite.prepare(
    "update sync_operations set kind = 'CLEAR', table_name = null, row_id = null, data = null, checksum = ? where id = ?",
  );
  const noteRemoval = sqlite
    .prepare<[number, number, number], string>(
      `update sync_buckets set operations = operations - ?, bytes = bytes - ?, tidied_at = last_operation where id = ?
       returning scope`,
    )
    .pluck();
  const selectOldest = sqlite.prepare<[number, number], Repeated>(
    `select id, bucket_id as bucketId, table_name as "table", row_id as rowId, data from sync_operations
     where bucket_id = ? and is_living = 1 order by id limit ?`,
  );

  return (): boolean => {
    const id = selectBucket.get(WORTHWHILE_OPERATIONS);
    if (id === undefined) return false;
    transaction(() => {
      const dead = selectDead.get({ id, limit: STEP.forgotten });
      if (dead && dead.count > 1) {
        removeDead.run(id, dead.last);
        clear.run(dead.checksum, dead.last);
        news.add(noteRemoval.get(dead.count - 1, dead.bytes, id) as string);
      } else {
        for (const operation of selectOldest.all(id, STEP.repeated)) log.repeat(operation);
      }
    });
    return true;
  };
});

/** Compacts the logs that have grown far beyond their rows, in steps; devices may be connected meanwhile. */
export const tidyLog = async (store: Parameters<typeof tidierOf>[0], signal?: AbortSignal): Promise<void> => {
  const tidyALittle = tidierOf(store);
  while (!signal?.aborted && tidyALittle()) await setImmediate();
};
