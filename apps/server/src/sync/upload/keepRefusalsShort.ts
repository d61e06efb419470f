import { DAY_MS } from '@quorvelane/domain/durations';
import { RefusalCode } from '@quorvelane/domain/upload';
import { reportFailure } from '../../http/reportFailure.ts';
import { inSteps } from '../../jobs/inSteps.ts';
import type { Store } from '../../store/store.ts';
import { newRefusalsOf } from './uploadQueues.ts';

/**
 * People read what was refused on their device, which keeps it. Here it is for devices that lost the answer, and for
 * payments of which they tell more later.
 */
const KEPT_MS = 30 * DAY_MS;
/**
 * Of each user. An import of some ten thousand patients must have room: if only half of it were known as refused when it
 * comes again, the other half could be taken.
 */
const MOST_BYTES = 100_000_000;
/** What a row takes beside its texts. */
const ROW_BYTES = 100;

type Refused = { number: number; queue: number; userId: string; bytes: number };

/** Forgets refused changes after a month, and of a user who has too many the oldest; returns what ends it. */
export const keepRefusalsShort = (store: Store): (() => void) => {
  const { sqlite } = store;
  // Measures values without reading them: one may have a hundred megabytes.
  const selectBefore = sqlite.prepare<[number], Refused>(`
    select rowid as number, queue, (select user_id from upload_queues where number = queue) as userId, ${ROW_BYTES}
      + octet_length(table_name) + octet_length(row_id) + coalesce(octet_length(value), 0) + octet_length(message) as bytes
    from refused_uploads where rowid < ? order by rowid desc limit 1
  `);
  function* newestFirst() {
    for (let row = selectBefore.get(Number.MAX_SAFE_INTEGER); row; row = selectBefore.get(row.number)) yield row;
  }
  const selectTime = sqlite.prepare<[number], string>('select refused_at from refused_uploads where rowid = ?').pluck();
  // What was only replaced was taken, and must not be taken again.
  const removeNumber = sqlite.prepare<[number, string]>(`
    delete from uploaded_changes where (queue, client_change_id) =
      (select queue, client_change_id from refused_uploads where rowid = ? and code <> ?)
  `);
  const remove = sqlite.prepare('delete from refused_uploads where rowid = ?');
  const removeEmptyQueue = sqlite.prepare<{ queue: number }>(`
    delete from upload_queues where number = @queue
      and not exists (select 1 from uploaded_changes where queue = @queue)
      and not exists (select 1 from refused_uploads where queue = @queue)
      and not exists (select 1 from late_refusals where queue = @queue)
  `);

  const newRefusals = newRefusalsOf(store);
  const ending = new AbortController();
  let isTidying = false;

  const tidy = async () => {
    if (isTidying) return;
    isTidying = true;
    newRefusals.bytes = 0;
    const since = new Date(Date.now() - KEPT_MS).toISOString();
    const kept = new Map<string, number>();
    let isOld = false;
    try {
      await inSteps(store, ending.signal, newestFirst(), ({ number, queue, userId, bytes }) => {
        const sum = (kept.get(userId) ?? 0) + bytes;
        // All others are older still.
        isOld ||= sum <= MOST_BYTES && String(selectTime.get(number)) < since;
        if (!isOld && sum <= MOST_BYTES) return void kept.set(userId, sum);
        removeNumber.run(number, RefusalCode.Replaced);
        remove.run(number);
        removeEmptyQueue.run({ queue });
      });
    } catch (error) {
      if (!ending.signal.aborted) reportFailure('Forgetting refused changes', error);
    }
    isTidying = false;
  };

  void tidy();
  const looking = setInterval(tidy, DAY_MS).unref();
  const removeListener = store.afterCommit(() => {
    if (newRefusals.bytes > MOST_BYTES) void tidy();
  });
  return () => {
    ending.abort();
    clearInterval(looking);
    removeListener();
  };
};
