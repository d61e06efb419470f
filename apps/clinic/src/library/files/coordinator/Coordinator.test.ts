/*
 * Drives the coordinator with plugins whose transfers end only when a test says so. Each transfer
 * that the engine begins lands in `attempts`; a test settles it through `end` or `fail`, lets the
 * engine catch up with `settle`, and then compares `running()` or the stored rows. Several engines
 * can share one device, which plays other tabs and restarts. Timeouts and the date are faked, so a
 * backoff passes only when a test advances the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { abortError } from '#/utils/abortError';
import type { CollectionConfig } from '../CollectionConfig';
import { CollectionRegistry } from '../CollectionRegistry';
import { makeFileRecord } from '../fixtures/makeFileRecord';
import { makeNodeDevice, type NodeDevice } from '../fixtures/makeNodeDevice';
import { createNativeTransferRowStore } from '../store/createNativeTransferRowStore';
import { PersistentTransferStore } from '../store/PersistentTransferStore';
import { PARKED_FOREVER, type TransferKind, type TransferReport, type TransferRequest } from '../vocabulary';
import { Coordinator, type CoordinatorOptions } from './Coordinator';

/**
 * The handles of one fake transfer. Its promise stays open until `end`, `fail` or an abort settles
 * it. Names repeat when a transfer is tried again, so the signal tells attempts apart.
 */
type Attempt = {
  name: string;
  end: (report: TransferReport) => void;
  fail: (error: unknown) => void;
  onProgress: TransferRequest['onProgress'];
  signal: AbortSignal;
};

let device: NodeDevice;
/** The attempts that haven't ended, with those that are aborted. */
let attempts: Attempt[];
/** The names of all attempts so far. */
let begun: string[];
/** An aborted attempt ends only when the test says so. */
let areAbortsSlow: boolean;
/**
 * Ids for which `getFile` answers null, as for a deleted file.
 */
let goneFiles: string[];
/**
 * Ids that the cache reports as present on the device.
 */
let freshFiles: string[];
/**
 * Collected so that the cleanup can also stop the engines of other tabs.
 */
let engines: Coordinator[];

/**
 * Makes the transfer function of a plugin for one direction.
 */
const move =
  (kind: TransferKind) =>
  ({ file, signal, onProgress }: TransferRequest) =>
    new Promise<TransferReport>((resolve, reject) => {
      const attempt = { name: `${kind} ${file.id}`, end: resolve, fail: reject, onProgress, signal };
      attempts.push(attempt);
      begun.push(attempt.name);
      // The flag is read when the abort comes, not when the attempt begins, so a test can switch
      // to slow aborts while transfers run. The attempt then stays open until the test calls
      // `fail`.
      signal.addEventListener('abort', () => areAbortsSlow || reject(abortError()));
    }).finally(() => {
      // The list is replaced and not changed in place, so a loop over the old one, as in the
      // cleanup, isn't disturbed.
      attempts = attempts.filter((attempt) => attempt.signal !== signal);
    });

/**
 * Only some of the fields are given, hence the cast where it is registered. The two retries and
 * the base of 1000 ms matter to the backoff test.
 */
const collection = {
  id: 'scans',
  uploadPlugin: { upload: move('upload') },
  downloadPlugin: { download: move('download') },
  cache: { isFresh: async ({ id }) => freshFiles.includes(id), onUploaded: async () => {} },
  sizeLimitBytes: null,
  mimeAllowlist: null,
  defaultPriority: 0,
  defaultUrgency: 'delayed',
  pipeline: { upload: [], download: [] },
  retention: { maxRetries: 2, pinnedByDefault: false, backoffBaseMs: 1000, backoffMaxMs: 15_000 },
} satisfies Partial<CollectionConfig>;

const getFile = async (id: string) => (goneFiles.includes(id) ? null : makeFileRecord({ id, collection: 'scans' }));

/** Each call is another tab of the same browser, or the next start of the application. */
const openEngine = (options: Partial<CoordinatorOptions> = {}) => {
  const registry = new CollectionRegistry();
  registry.register(collection as unknown as CollectionConfig);
  // Reopening keeps what was saved, so each engine has a store of its own over the same rows.
  const texts = device.reopen().openUserFiles('noor').transfers;
  const gateway = { getFile, applyFilePatch: async () => {}, reflectTransfer: async () => {} };
  const store = new PersistentTransferStore(createNativeTransferRowStore(texts), gateway);
  const engine = new Coordinator({ registry, store, ...options });
  engines.push(engine);
  return { engine, store };
};

/** The engine only waits for promises here: after a turn of the event loop, all of them have settled. */
const settle = () => new Promise<void>((resolve) => setImmediate(resolve));
/**
 * Aborted attempts are left out even while they are still open, so this may be shorter than
 * `attempts`.
 */
const running = () => attempts.filter(({ signal }) => !signal.aborted).map(({ name }) => name);
/**
 * Without an open attempt of that name this only waits, so a misspelt name shows up in the next
 * expectation.
 */
const end = async (name: string, report: TransferReport = 'success') => {
  attempts.find((attempt) => attempt.name === name)?.end(report);
  await settle();
};
const scan = (fileId: string, kind: TransferKind = 'upload') => ({ fileId, kind, collection: 'scans' });

beforeEach(() => {
  // `setImmediate` must stay real, or `settle` would never return.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: 1_000_000 });
  device = makeNodeDevice();
  attempts = [];
  begun = [];
  areAbortsSlow = false;
  goneFiles = [];
  freshFiles = [];
  engines = [];
});

afterEach(async () => {
  areAbortsSlow = false;
  // The stops are awaited only after all open attempts have failed, so that a stop which waits for
  // an attempt can finish. This also ends attempts whose slow abort was left open.
  const stopped = engines.map((engine) => engine.stop());
  for (const attempt of attempts) attempt.fail(abortError());
  await Promise.all(stopped);
  vi.useRealTimers();
  await device.remove();
});

it('runs three at a time, first come, first served', async () => {
  const { engine, store } = openEngine();
  for (const id of ['a', 'b', 'c', 'd', 'e']) await engine.enqueue(scan(id));
  // Transfers can be queued before the start, but none begins until then.
  expect(running()).toEqual([]);
  await engine.start();
  await settle();
  expect(running()).toEqual(['upload a', 'upload b', 'upload c']);
  await end('upload b');
  expect(running()).toEqual(['upload a', 'upload c', 'upload d']);
  expect(await store.getTransfer('b', 'upload')).toMatchObject({ status: 'succeeded', progress: 1 });
});

it('interrupts one background upload, the newest, for a download that somebody waits for', async () => {
  const { engine, store } = openEngine();
  await engine.start();
  for (const id of ['a', 'b', 'c']) await engine.enqueue(scan(id));
  await settle();
  areAbortsSlow = true;
  // Kept for later, since the list will hold another attempt of the same name once the upload
  // begins again.
  const interrupted = attempts.find(({ name }) => name === 'upload c');
  await engine.request(scan('face', 'download'));
  // Until the interrupted one has ended, no second one is interrupted.
  attempts[0]?.onProgress(0.5);
  await settle();
  // The aborted upload still holds its place: the download begins only after it has really ended.
  expect(running()).toEqual(['upload a', 'upload b']);
  interrupted?.fail(abortError());
  await settle();
  expect(running()).toEqual(['upload a', 'upload b', 'download face']);
  // An interruption isn't a failure, so it uses up no retry.
  expect(await store.getTransfer('c', 'upload')).toMatchObject({ status: 'queued', numRetries: 0 });
  await end('download face');
  expect(running()).toEqual(['upload a', 'upload b', 'upload c']);
});

it('moves one file in one direction at a time, and lets others pass', async () => {
  const { engine } = openEngine();
  await engine.start();
  await engine.enqueue(scan('a'));
  // Waits for the upload of the same file although a place is free; the upload of the next file
  // passes it.
  await engine.enqueue(scan('a', 'download'));
  await engine.enqueue(scan('b'));
  await settle();
  expect(running()).toEqual(['upload a', 'upload b']);
  await end('upload a');
  expect(running()).toEqual(['upload b', 'download a']);
});

it('goes on with an upload that is paused and resumed before its attempt has ended', async () => {
  const { engine } = openEngine();
  await engine.start();
  await engine.enqueue(scan('a'));
  await settle();
  areAbortsSlow = true;
  await engine.pauseKind('upload');
  // Comes while the aborted attempt is still open, so the engine must remember to begin again once
  // that has ended.
  await engine.resumeKind('upload');
  const [aborted] = attempts;
  aborted?.fail(abortError());
  await settle();
  expect(running()).toEqual(['upload a']);
  // The name alone would also fit the old attempt; this shows that a new one has begun.
  expect(attempts[0]).not.toBe(aborted);
});

it('runs requested transfers before all others that wait', async () => {
  const { engine } = openEngine({ maxConcurrency: 1 });
  await engine.start();
  await engine.request(scan('a', 'download'));
  for (const id of ['b', 'c', 'd']) await engine.enqueue(scan(id));
  // The file waits already as background work. The request moves it ahead of the one that was
  // queued before it.
  await engine.request(scan('c'));
  await settle();
  await end('download a');
  await end('upload c');
  expect(begun).toEqual(['download a', 'upload c', 'upload b']);
});

// The second value is what each row must contain afterwards; null means that no rows are left.
it.each([
  ['pauseTransfer', { status: 'paused', nextEligibleAt: PARKED_FOREVER, progress: null }],
  ['cancel', { status: 'skipped', nextEligibleAt: PARKED_FOREVER, progress: null }],
  ['discard', null],
] as const)('ends transfers that another tab has stopped by "%s"', async (command, left) => {
  // With two places, the commands meet two transfers that run and one that waits.
  const { engine, store } = openEngine({ maxConcurrency: 2 });
  await engine.start();
  for (const id of ['a', 'b', 'c']) await engine.enqueue(scan(id));
  await settle();
  // This engine is never started, so its commands reach the first one only through the shared
  // rows.
  const otherTab = openEngine().engine;
  for (const id of ['a', 'b', 'c']) await otherTab[command](id, 'upload');
  // One attempt ends before this tab hears of the change.
  await end('upload a', 'retry');
  // The first upload isn't retried and the third doesn't take its place, though this tab hasn't
  // looked for changes yet. The second runs on until the tick.
  expect(running()).toEqual(['upload b']);
  await engine.tick();
  await settle();
  expect(running()).toEqual([]);
  const rows = await store.listAll();
  expect(rows).toMatchObject(left ? [left, left, left] : []);
});

it('retries after the backoff, until it gives up', async () => {
  const { engine, store } = openEngine();
  await engine.start();
  await engine.enqueue(scan('a'));
  await settle();
  await end('upload a', 'failed');
  // The first wait lasts exactly 2000 ms: nothing runs after 1999, and the attempt begins one
  // millisecond later.
  await vi.advanceTimersByTimeAsync(1999);
  await settle();
  expect(running()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  await settle();
  // Thrown this time, not reported. The words "disk full" give the error code below, and this
  // second failure uses up the two retries.
  attempts[0]?.fail(new Error('disk full'));
  await settle();
  expect(await store.getTransfer('a', 'upload')).toMatchObject({ errorCode: 'device_storage_full', numRetries: 2 });
  await vi.advanceTimersByTimeAsync(60_000);
  // Neither queuing nor requesting revives a transfer that has given up, but the wish to pin the
  // file is still stored.
  await engine.enqueue({ ...scan('a'), pinned: true });
  await engine.request(scan('a'));
  await settle();
  expect(running()).toEqual([]);
  expect(await store.getTransfer('a', 'upload')).toMatchObject({ status: 'failed', pinned: true });
});

it('goes on after a restart, except with what is paused', async () => {
  const first = openEngine();
  await first.engine.start();
  await first.engine.enqueue(scan('a'));
  await first.engine.enqueue(scan('b', 'download'));
  await settle();
  await first.engine.stop();
  // Written straight to the store while no engine runs, so the next one can learn of the pause
  // only from there.
  await first.store.setKindPaused('download', true);
  const { engine, store } = openEngine();
  await engine.start();
  await settle();
  expect(running()).toEqual(['upload a']);
  expect(await store.getTransfer('b', 'download')).toMatchObject({ status: 'paused' });
});

it('holds background work of a paused direction back, but not requested transfers', async () => {
  const { engine } = openEngine();
  await engine.start();
  await engine.pauseKind('download');
  await engine.enqueue(scan('a', 'download'));
  // Somebody waits for this one, so the pause of its direction doesn't hold it back.
  await engine.request(scan('b', 'download'));
  await settle();
  expect(running()).toEqual(['download b']);
  await engine.resumeKind('download');
  await settle();
  expect(running()).toEqual(['download b', 'download a']);
});

it('waits for a network, and background work also for a fuller battery', async () => {
  let isOnline = false;
  const environment = { online: () => isOnline, dataSaver: () => false, lowBattery: () => true };
  const { engine } = openEngine({ environment });
  await engine.start();
  await engine.enqueue(scan('a'));
  await engine.request(scan('b', 'download'));
  await settle();
  expect(running()).toEqual([]);
  isOnline = true;
  // Nothing tells the engine that the network is back; the tick makes it look again. The battery
  // stays low, so the upload still waits.
  await engine.tick();
  await settle();
  expect(running()).toEqual(['download b']);
});

it('forgets a transfer whose file is gone, and reports that', async () => {
  goneFiles = ['a'];
  // Throws on purpose: a failing callback must neither keep the row nor occupy a place among the
  // active transfers.
  const onOrphanPurged = vi.fn(async () => {
    throw new Error('the bytes are gone, too');
  });
  const { engine, store } = openEngine({ onOrphanPurged });
  await engine.start();
  await engine.enqueue(scan('a'));
  await settle();
  expect(onOrphanPurged.mock.calls).toEqual([['a', 'upload', 'scans']]);
  expect(await store.listAll()).toEqual([]);
  expect(engine.activeCount).toBe(0);
});

it('downloads nothing that the device has already', async () => {
  freshFiles = ['a'];
  const { engine, store } = openEngine();
  await engine.start();
  await engine.request(scan('a', 'download'));
  await settle();
  // No test code ends an attempt here, so the success can only come from the cache's answer.
  expect(await store.getTransfer('a', 'download')).toMatchObject({ status: 'succeeded' });
});

it('publishes the progress of a transfer, also when the file is requested again meanwhile', async () => {
  const { engine, store } = openEngine();
  await engine.start();
  await engine.enqueue(scan('a', 'download'));
  await settle();
  // Both values arrive at the same moment of the fake clock. The first is stored, the second only
  // published, hence 0.5 in the state and 0.25 in the row.
  attempts[0]?.onProgress(0.25);
  attempts[0]?.onProgress(0.5);
  await engine.request(scan('a', 'download'));
  expect(engine.state.transfers.get()).toMatchObject({ 'a:download': { status: 'processing', progress: 0.5 } });
  // The store gets progress less often.
  expect(await store.getTransfer('a', 'download')).toMatchObject({ status: 'processing', progress: 0.25 });
});

it('does not retry in a loop when nothing can be written, and goes on later', async () => {
  const { engine, store } = openEngine();
  await engine.start();
  const apply = vi.spyOn(store, 'apply');
  await engine.enqueue(scan('a'));
  await settle();
  // Replaced only once the attempt runs, so that it is the result that can't be saved. Each
  // failing write takes a turn of the event loop; a retry loop would therefore show as many calls
  // within the 100 turns below, not as a test that hangs.
  apply.mockImplementation(async () => {
    await settle();
    throw new Error('disk full');
  });
  await end('upload a');
  for (let turn = 0; turn < 100; turn++) await settle();
  expect(apply.mock.calls.length).toBeLessThan(10);
  apply.mockRestore();
  await engine.tick();
  await settle();
  // The success was never saved, so the upload runs once more.
  expect(running()).toEqual(['upload a']);
});
