import { setImmediate } from 'node:timers/promises';
import type { Services } from '../../services.ts';
import type { Bucket } from '../../store/syncLog.ts';
import { checkpointsOf, type Operation } from './checkpoints.ts';
import type { StreamToken } from './streamTokens.ts';

export type StreamRequest = { buckets?: { name: string; after: string }[]; client_id?: string };

const LINE_LIMITS = { count: 20_000, bytes: 8_000_000 };
const KEEPALIVE_MS = 20_000;

const describeBucket = ({ name, priority, checksum, operations }: Bucket) => ({
  bucket: name,
  priority,
  checksum,
  count: operations,
  subscriptions: [],
});

const describeOperation = ({ id, kind, table, rowId, checksum, data }: Operation) => ({
  op_id: String(id),
  op: kind,
  ...(table && rowId ? { object_type: table, object_id: rowId } : {}),
  checksum,
  ...(data === null ? {} : { data }),
});

/** Sleeps until something was committed, the time is up, or the device has gone. */
const makeAlarm = ({ store }: Services, signal: AbortSignal) => {
  let hasRung = false;
  let wake = () => {};
  const ring = () => {
    hasRung = true;
    wake();
  };
  const stopListening = store.afterCommit(ring);
  signal.addEventListener('abort', ring);
  return {
    hasRung: () => hasRung,
    /** True when it rang. */
    wait: async (milliseconds: number) => {
      if (!hasRung) {
        await new Promise<void>((resolve) => {
          const timer = setTimeout(resolve, milliseconds);
          wake = () => {
            clearTimeout(timer);
            resolve();
          };
        });
      }
      return hasRung;
    },
    reset: () => {
      hasRung = false;
    },
    end: () => {
      stopListening();
      signal.removeEventListener('abort', ring);
    },
  };
};

/**
 * The lines of one device's stream: what it should have, the operations that bring it there, most urgent
 * first, and then every change for as long as its token and its session hold.
 */
export async function* syncLines(
  services: Services,
  token: StreamToken,
  request: StreamRequest,
  signal: AbortSignal,
): AsyncGenerator<object> {
  const checkpoints = checkpointsOf(services.store);
  const clientId = request.client_id ?? '';
  const positions = new Map((request.buckets ?? []).map(({ name, after }) => [name, Number(after)]));
  const alarm = makeAlarm(services, signal);
  const secondsLeft = () => Math.max(0, Math.floor(token.expiresAt - Date.now() / 1000));
  const mayGoOn = () =>
    !signal.aborted && secondsLeft() > 0 && (token.isBanned || services.accounts.isSessionOpen(token.sessionId));

  let known: Map<string, Bucket> | undefined;
  let confirmed: number | undefined;

  try {
    while (mayGoOn()) {
      alarm.reset();
      const { lastOperation, writeCheckpoint, buckets } = checkpoints.read(services.rows, token, clientId);
      const last = { last_op_id: String(lastOperation) };
      const head = { ...last, ...(writeCheckpoint ? { write_checkpoint: String(writeCheckpoint) } : {}) };
      const changed = buckets.filter((bucket) => known?.get(bucket.name)?.lastOperation !== bucket.lastOperation);
      const names = new Set(buckets.map((bucket) => bucket.name));
      const removed = [...(known?.keys() ?? [])].filter((name) => !names.has(name));
      const isNews = !known || changed.length > 0 || removed.length > 0 || writeCheckpoint !== confirmed;

      if (isNews) {
        yield known
          ? { checkpoint_diff: { ...head, updated_buckets: changed.map(describeBucket), removed_buckets: removed } }
          : { checkpoint: { ...head, buckets: buckets.map(describeBucket), streams: [] } };
        for (const name of removed) positions.delete(name);
        known = new Map(buckets.map((bucket) => [bucket.name, bucket]));
        confirmed = writeCheckpoint;

        const isComplete = yield* download(buckets, lastOperation);
        if (!isComplete) continue;
        yield { checkpoint_complete: last };
      }
      while (!(await alarm.wait(Math.min(KEEPALIVE_MS, secondsLeft() * 1000))) && mayGoOn()) {
        yield { token_expires_in: secondsLeft() };
      }
    }
  } finally {
    alarm.end();
  }

  /** False when a newer state exists already: what is urgent in it overtakes the rest of a long download. */
  async function* download(buckets: Bucket[], lastOperation: number): AsyncGenerator<object, boolean> {
    const priorities = [...new Set(buckets.map((bucket) => bucket.priority))].sort();
    for (const priority of priorities) {
      let isUnchanged = true;
      for (const bucket of buckets.filter((candidate) => candidate.priority === priority)) {
        let after = positions.get(bucket.name) ?? 0;
        for (let hasMore = bucket.lastOperation > after; hasMore; ) {
          const part = checkpoints.operations(bucket.id, after, lastOperation, LINE_LIMITS);
          const next = part.operations.at(-1)?.id ?? lastOperation;
          yield {
            data: {
              bucket: bucket.name,
              after: String(after),
              has_more: part.hasMore,
              next_after: String(next),
              data: part.operations.map(describeOperation),
            },
          };
          isUnchanged = false;
          after = next;
          hasMore = part.hasMore;
          positions.set(bucket.name, after);
          // Other people's requests get their turn.
          await setImmediate();
          if (signal.aborted || (hasMore && alarm.hasRung())) return false;
        }
      }
      if (!isUnchanged && priority !== priorities.at(-1)) {
        yield { partial_checkpoint_complete: { last_op_id: String(lastOperation), priority } };
      }
    }
    return true;
  }
}
