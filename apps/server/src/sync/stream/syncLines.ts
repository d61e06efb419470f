import { setImmediate, setTimeout } from 'node:timers/promises';
import { isLastStage } from '@quorvelane/domain/syncStages';
import { makeShares } from '../../limits/makeShares.ts';
import type { Services } from '../../services.ts';
import { BAN } from '../../store/bucketsOf.ts';
import { type Bucket, type Checkpoint, checkpointsOf, type Operation } from './checkpoints.ts';
import { makeAlarm } from './makeAlarm.ts';
import { loadOf, makeStages, OWN_STAGE, SHOWN_AT_ONCE } from './makeStages.ts';
import type { StreamRequest } from './readStreamRequest.ts';
import { rightsFirst } from './rightsFirst.ts';
import { stepTowards } from './stepTowards.ts';
import type { StreamToken } from './streamTokens.ts';
import { tokenHolds } from './tokenHolds.ts';

/**
 * A device can save nothing while it stores a line, but few long lines are stored much faster than many short ones. Over
 * slow connections, `lineLength` asks for shorter ones.
 */
const LINE_LIMITS = { count: 10_000, bytes: 4_000_000 };
/** A shorter download is always finished: many small changes would else keep a device from ever being done. */
const LONG_DOWNLOAD_OPERATIONS = 5000;
/** Operations and lines that are sent before other people's requests get a turn of the event loop. */
const RESTED_AFTER = 50;
const KEEPALIVE_MS = 20_000;
/** Time for open pages to follow changed rights, before the device is busy with the rows that come and go. */
const HEAD_START_MS = 1500;
/** The time for a device to read the last line: what it has not read when its stream closes is lost. */
const FAREWELL_MS = 1000;

/** Somebody who opens many streams at once holds up only their own. */
const inShareOf = makeShares();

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

const describeHead = ({ lastOperation, writeCheckpoint }: Checkpoint) => ({
  last_op_id: String(lastOperation),
  write_checkpoint: String(writeCheckpoint),
});

const describeAll = (next: Checkpoint) => ({
  checkpoint: { ...describeHead(next), buckets: next.buckets.map(describeBucket), streams: [] },
});

/** The line that tells a device what it should have, or undefined when it knows. */
const describeNews = (known: Checkpoint | undefined, next: Checkpoint) => {
  if (!known) return describeAll(next);

  const lastOperations = new Map(known.buckets.map((bucket) => [bucket.name, bucket.lastOperation]));
  const changed = next.buckets.filter(({ name, lastOperation }) => lastOperations.get(name) !== lastOperation);
  for (const { name } of next.buckets) lastOperations.delete(name);
  const removed = [...lastOperations.keys()];
  if (changed.length + removed.length === 0 && next.writeCheckpoint === known.writeCheckpoint) return undefined;
  return {
    checkpoint_diff: { ...describeHead(next), updated_buckets: changed.map(describeBucket), removed_buckets: removed },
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
  lineLength = () => LINE_LIMITS.bytes,
): AsyncGenerator<object> {
  const { store, rows } = services;
  const checkpoints = checkpointsOf(store);
  const clientId = request.client_id ?? '';
  const readCheckpoint = checkpoints.follow(rows, token, clientId);
  const allowed = new Set(readCheckpoint()[0].buckets.map(({ name }) => name));
  // Thousands of names may be made up. No more is done with these.
  const named = request.buckets?.filter(({ name }) => allowed.has(name));
  /** By bucket, the last operation that the device has. */
  const positions = new Map(named?.map(({ name, after }) => [name, Number(after)]));
  // Whoever asks keeps the request as long as the stream.
  request.buckets = undefined;
  const alarm = makeAlarm(store, clientId, signal);
  const inStages = makeStages();
  const secondsLeft = () => Math.max(0, Math.floor(token.expiresAt - Date.now() / 1000));
  const mayGoOn = () => !signal.aborted && secondsLeft() > 0 && tokenHolds(services, token);

  /** Also true when a device goes on with its first download after a restart. */
  let isFirstDownload: boolean | undefined;
  /** By stage, the load that was sent and that the device has not yet been told to show. */
  const unshown = new Map<number, number>();
  /**
   * Buckets of a first download that the device was told to show at once, or may have shown before it was cut short.
   */
  const shown = new Set(positions.keys());
  /** Buckets whose rows the device may be showing. */
  const inSight = new Set(positions.keys());
  /**
   * Whether a row in sight was removed since the last complete checkpoint. The device removes rows only with the next
   * one: after a partial checkpoint, a payment would still be in sight beside the credit that was made of it, and count
   * twice. Buckets that come anew may have lost rows, too.
   */
  let isSomethingRemoved = request.hasMore ?? false;
  let known: Checkpoint | undefined;
  let isComplete = false;
  const towards = stepTowards(store);
  const rightsAlone = rightsFirst(store);
  let doRightsLead = false;
  /** Withdrawn buckets that the device still has, since it has only heard of the rights. */
  let leftBehind: readonly Bucket[] = [];
  let unrested = 0;

  try {
    while (mayGoOn()) {
      alarm.reset();
      const [checkpoint, scopes] = readCheckpoint();
      alarm.waitFor(scopes);
      const latest = { ...checkpoint, buckets: inStages(checkpoint.buckets) };
      // If a withdrawn bucket is given back, and colleagues have saved something in it, the device drops the bucket
      // first: else it would skip operations that are older than what it has applied.
      const mustGo = ({ name, lastOperation }: Bucket) =>
        leftBehind.some((bucket) => bucket.name === name && bucket.lastOperation < lastOperation);
      const wanted = latest.buckets.some(mustGo)
        ? { ...latest, buckets: latest.buckets.filter((bucket) => !mustGo(bucket)) }
        : latest;
      // A step that was broken off is not taken again: the device may have more of another one already.
      const rights = known && isComplete && wanted === latest ? rightsAlone(known, latest) : undefined;
      if (doRightsLead && !rights) {
        doRightsLead = false;
        await setTimeout(HEAD_START_MS);
        continue;
      }
      doRightsLead = rights !== undefined;
      leftBehind = rights?.leftBehind ?? [];
      const next: Checkpoint = rights?.checkpoint ?? (known && isComplete ? towards(known, wanted) : wanted);
      isFirstDownload ??=
        next.buckets.reduce((sum, bucket) => sum + (positions.has(bucket.name) ? 0 : loadOf(bucket)), 0) >=
        LONG_DOWNLOAD_OPERATIONS;
      // A lifted ban is applied at once, even if the device has saved something that waits to be sent. Nothing newer is
      // overwritten by that, since no device changes a ban.
      if (!known) for (const { name, audience } of next.buckets) if (audience === BAN) shown.delete(name);
      const news = describeNews(known, next);
      if (news) {
        // A device forgets the buckets that it may no longer have, and begins anew should they come back.
        const names = new Set(next.buckets.map(({ name }) => name));
        for (const name of positions.keys()) if (!names.has(name)) positions.delete(name);
        for (const name of inSight) if (!names.has(name)) inSight.delete(name);
        // The device drops the buckets that were not read, and gets them anew: else what it has of them would count twice.
        // Their rows stay in sight meanwhile.
        if (!known && request.hasMore) {
          yield describeAll({ ...next, buckets: next.buckets.filter(({ name }) => positions.has(name)) });
        }
        yield news;
        known = next;
        isComplete = false;
      }
      if (known && !isComplete) {
        isComplete = yield* download(known);
        if (!isComplete) continue;
        if (rights?.isPart) {
          isComplete = false;
          continue;
        }
        unshown.clear();
        isFirstDownload = false;
        shown.clear();
        isSomethingRemoved = false;
        for (const { name } of known.buckets) inSight.add(name);
        yield { checkpoint_complete: { last_op_id: String(known.lastOperation) } };
        if (next !== latest) continue;
      }
      while (!(await alarm.wait(Math.min(KEEPALIVE_MS, secondsLeft() * 1000))) && mayGoOn()) {
        yield { token_expires_in: secondsLeft() };
      }
    }
    // The session was ended. The device asks for its next token at once and learns why it gets none; after a stream
    // that merely closed, it would go on showing the clinic for seconds.
    if (!signal.aborted && secondsLeft() > 0) {
      yield { token_expires_in: 1 };
      await setTimeout(FAREWELL_MS, undefined, { signal }).catch(() => {});
    }
  } finally {
    alarm.end();
  }

  /** Whether the device should show what it has up to this stage. Small changes of one priority are shown together. */
  function isWorthShowing(stage: number): boolean {
    const due = [...unshown].filter(([other]) => other <= stage);
    const load = due.reduce((sum, [, sent]) => sum + sent, 0);
    const isEnd = isLastStage(stage) || (doRightsLead && stage === OWN_STAGE);
    const isWorth = load >= LONG_DOWNLOAD_OPERATIONS || (load > 0 && isEnd);
    if (isWorth) for (const [other] of due) unshown.delete(other);
    return isWorth;
  }

  /**
   * Tells a device to apply all buckets up to a stage. If the device has unconfirmed changes of its own, the engine
   * normally applies nothing until the download is complete, and then everything at once: on a new device most of the
   * clinic would be missing for a minute, and the next save would wait as long. Priority 0 is applied in any case. It
   * is used only once for each bucket: later data there may contain an earlier version of what the device has saved,
   * and would overwrite the newer one.
   */
  function* show(checkpoint: Checkpoint, stage: number): Generator<object> {
    for (const { name, priority } of checkpoint.buckets) if (priority <= stage) inSight.add(name);
    const arrived = checkpoint.buckets.filter(({ name, priority }) => priority <= stage && !shown.has(name));
    if (isFirstDownload && arrived.length > 0) {
      const head = describeHead(checkpoint);
      const diff = (updated: Bucket[]) => ({
        checkpoint_diff: { ...head, updated_buckets: updated.map(describeBucket), removed_buckets: [] },
      });
      yield diff(arrived.map((bucket) => ({ ...bucket, priority: SHOWN_AT_ONCE })));
      yield { partial_checkpoint_complete: { last_op_id: head.last_op_id, priority: SHOWN_AT_ONCE } };
      yield diff(arrived);
      for (const { name } of arrived) shown.add(name);
    }
    yield { partial_checkpoint_complete: { last_op_id: String(checkpoint.lastOperation), priority: stage } };
  }

  /** Lets other people's requests run, but not between the few rows that a colleague has saved. */
  async function restAfter(load: number): Promise<void> {
    unrested += load + 1;
    if (unrested < RESTED_AFTER) return;
    unrested = 0;
    await setImmediate();
  }

  /** Returns false when it was interrupted for something more urgent; called again, it continues where it was. */
  async function* download(checkpoint: Checkpoint): AsyncGenerator<object, boolean> {
    const { buckets, lastOperation } = checkpoint;
    const stages = [...new Set(buckets.map((bucket) => bucket.priority))].sort((a, b) => a - b);
    let sent = 0;
    for (const stage of stages) {
      for (const bucket of buckets.filter((candidate) => candidate.priority === stage)) {
        for (let after = positions.get(bucket.name) ?? 0; after < bucket.lastOperation; ) {
          const limits = { ...LINE_LIMITS, bytes: Math.min(LINE_LIMITS.bytes, lineLength()) };
          const part = await inShareOf(token.userId, () =>
            signal.aborted ? undefined : checkpoints.operations(bucket.id, after, lastOperation, limits),
          );
          if (!part) return false;
          const load = loadOf({ operations: part.operations.length, bytes: part.bytes });
          // Reading a long line and writing it are two steps, so that other people's requests can run in between.
          await restAfter(load);
          const next = part.hasMore ? (part.operations.at(-1)?.id ?? after) : lastOperation;
          yield {
            data: {
              bucket: bucket.name,
              after: String(after),
              has_more: part.hasMore,
              next_after: String(next),
              data: part.operations.map(describeOperation),
            },
          };
          isSomethingRemoved ||=
            !isFirstDownload && inSight.has(bucket.name) && part.operations.some(({ kind }) => kind !== 'PUT');
          after = next;
          positions.set(bucket.name, after);
          unshown.set(stage, (unshown.get(stage) ?? 0) + load);
          sent += load;
          await restAfter(load);
          if (signal.aborted || (sent >= LONG_DOWNLOAD_OPERATIONS && alarm.hasRung())) return false;
        }
      }
      const isLast = stage === stages.at(-1) && stage !== SHOWN_AT_ONCE;
      if (!isLast && !isSomethingRemoved && isWorthShowing(stage)) yield* show(checkpoint, stage);
    }
    return true;
  }
}
