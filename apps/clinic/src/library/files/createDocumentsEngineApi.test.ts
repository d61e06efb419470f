/*
 * Runs the documents engine's API against a real coordinator and transfer store, while a few
 * variables play the server and the bytes on the device. The tests set these variables and `move`,
 * which decides how an attempt ends, then call the API and look at the stored rows and at `begun`.
 * Time is faked, so a call that polls or backs off needs something that advances the clock, as
 * `pass` does. Rows put in with `leave` before `api.start()` go through its recovery and sweep;
 * rows put in afterwards don't.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { abortError } from '#/utils/abortError';
import type { CollectionConfig } from './CollectionConfig';
import { CollectionRegistry } from './CollectionRegistry';
import { Coordinator } from './coordinator/Coordinator';
import { createDocumentsEngineApi, type DocumentsEngineApi } from './createDocumentsEngineApi';
import { makeFileRecord } from './fixtures/makeFileRecord';
import { makeNodeDevice, type NodeDevice } from './fixtures/makeNodeDevice';
import { createNativeTransferRowStore } from './store/createNativeTransferRowStore';
import { PersistentTransferStore } from './store/PersistentTransferStore';
import { PARKED_FOREVER, type TransferRecord, type TransferReport, type TransferRequest } from './vocabulary';

/**
 * Shared by the collection's retention and by `dead`, so that a failed row with this count reaches
 * the limit that `maxRetriesFor` reports.
 */
const MAX_RETRIES = 8;

let device: NodeDevice;
let api: DocumentsEngineApi;
let store: PersistentTransferStore;
let coordinator: Coordinator;
/** The clinic's files, and whether the server has their bytes. */
let files: Map<string, { isUploaded: boolean }>;
/** Files whose bytes are on this device. */
let local: Set<string>;
/** The uploads that this installation has begun. */
let unfinished: string[];
/**
 * One entry per attempt, such as 'download scan', so a transfer that is retried appears several
 * times.
 */
let begun: string[];
let move: (request: TransferRequest) => Promise<TransferReport>;
let uploadStatusFails: boolean;

/**
 * Reads `move` only when an attempt begins. A test can therefore replace it after the plugins have
 * been registered, even between two attempts of the same transfer.
 */
const transfer = (kind: string) => (request: TransferRequest) => {
  begun.push(`${kind} ${request.file.id}`);
  return move(request);
};

beforeEach(() => {
  // Has to come before the API is created: its `now` defaults to the `Date.now` found at that
  // moment, and would otherwise keep the real clock.
  vi.useFakeTimers();
  device = makeNodeDevice();
  files = new Map();
  local = new Set();
  unfinished = [];
  begun = [];
  uploadStatusFails = false;
  move = async ({ file }) => {
    local.add(file.id);
    return 'success';
  };
  const registry = new CollectionRegistry();
  registry.register({
    id: 'patient_document',
    uploadPlugin: { upload: transfer('upload') },
    downloadPlugin: { download: transfer('download') },
    sizeLimitBytes: null,
    mimeAllowlist: null,
    defaultPriority: 0,
    defaultUrgency: 'delayed',
    pipeline: { upload: [], download: [] },
    retention: { maxRetries: MAX_RETRIES, pinnedByDefault: false, backoffBaseMs: 1000, backoffMaxMs: 15_000 },
  } satisfies Partial<CollectionConfig> as unknown as CollectionConfig);
  // Looks into `files` at each call, so a test can add files after the set-up. An id that isn't
  // there gives null, which also makes `collectionOf` return null.
  const getFile = async (id: string) => (files.has(id) ? makeFileRecord({ id }) : null);
  const gateway = { getFile, applyFilePatch: async () => {}, reflectTransfer: async () => {} };
  store = new PersistentTransferStore(createNativeTransferRowStore(device.openUserFiles('noor').transfers), gateway);
  coordinator = new Coordinator({ registry, store });
  api = createDocumentsEngineApi({
    coordinator,
    store,
    collectionOf: async (id) => (await getFile(id))?.collection ?? null,
    maxRetriesFor: (id) => registry.tryGet(id)?.retention.maxRetries ?? null,
    stageUpload: async () => {},
    readCachedBytes: async () => new Uint8Array(),
    cachedUri: async () => null,
    isUploadConfirmed: async (id) => {
      // A rejection differs from `false`: the API then uses the fallback of the check at hand, and
      // doesn't take the file as missing from the server.
      if (uploadStatusFails) throw new Error('closed');
      return files.get(id)?.isUploaded ?? false;
    },
    hasStagedBytes: async (id) => local.has(id),
    listUnfinishedUploads: async () => unfinished,
  });
});
afterEach(async () => {
  await coordinator.stop();
  vi.useRealTimers();
  await device.remove();
});

/** A transfer as an earlier start of the application left it. */
const leave = (kind: 'upload' | 'download', row: Partial<TransferRecord>, fileId = 'scan') =>
  store.apply({ fileId, kind, transfer: { collection: 'patient_document', status: 'queued', ...row } });
/**
 * Out of attempts, but through an outage: opening the file revives such a download. Tests that
 * need a final refusal replace the error code with 'denied'.
 */
const dead = { status: 'failed', numRetries: MAX_RETRIES, errorCode: 'network' } as const;
const keys = async () => (await api.listTransfers()).map(({ kind, fileId }) => `${kind} ${fileId}`).sort();

/** Lets time pass until the call comes back. */
const pass = async <T>(call: Promise<T>): Promise<T> => {
  let isWaiting = true;
  const end = () => {
    isWaiting = false;
  };
  // Also ends the loop when the call fails; the returned promise then hands the error to the test.
  call.then(end, end);
  // The steps are shorter than the 150 ms between two polls of `waitFor`. The async variant lets
  // promise callbacks run between timers, without which the polling couldn't go on.
  while (isWaiting) await vi.advanceTimersByTimeAsync(50);
  return call;
};
const secondsOf = async (call: Promise<unknown>) => {
  const begin = Date.now();
  await pass(call);
  // Rounding hides the polling: a wait of 120 s ends at the first poll after the limit, at about
  // 120.15 s, and counts as 120.
  return Math.round((Date.now() - begin) / 1000);
};

it('downloads a file that another device is uploading as soon as the server has it', async () => {
  files.set('scan', { isUploaded: false });
  await api.start();
  await api.requestDownload('scan');
  const parked = { status: 'skipped', nextEligibleAt: PARKED_FOREVER, errorCode: 'awaiting_upload' };
  expect(await api.getDownloadState('scan')).toMatchObject(parked);
  expect(await api.redriveDeferredDownloads()).toEqual([]);
  files.set('scan', { isUploaded: true });
  expect(await api.redriveDeferredDownloads()).toEqual(['scan']);
  expect(await pass(api.awaitTransfer('scan', 'download'))).toMatchObject({ status: 'succeeded' });
  // The row has succeeded, so it no longer counts as awaiting its upload and isn't started twice.
  expect(await api.redriveDeferredDownloads()).toEqual([]);
});

it('downloads at once when it cannot find out whether a file was uploaded', async () => {
  files.set('scan', { isUploaded: false });
  // `files` alone would park this download. As the check fails, `requestDownload` assumes that the
  // server has the file.
  uploadStatusFails = true;
  await api.start();
  await api.requestDownload('scan');
  expect(await pass(api.awaitTransfer('scan', 'download'))).toMatchObject({ status: 'succeeded' });
});

it('downloads an opened file again if its copy is gone, but not if it is here', async () => {
  files.set('scan', { isUploaded: true });
  await api.start();
  // The row claims success while `local` is empty. `ensureLocalBytes` notices this after its first
  // wait, which returns at once, and starts the download over.
  await leave('download', { status: 'succeeded', numRetries: 3 });
  await pass(api.ensureLocalBytes('scan'));
  expect(local).toContain('scan');
  await pass(api.ensureLocalBytes('scan'));
  expect(begun).toEqual(['download scan']);
});

it('opens a photo that is still to be uploaded from this device at once', async () => {
  files.set('scan', { isUploaded: false });
  local.add('scan');
  await api.start();
  // The download gets parked, since the server lacks the file. Without the look at the local
  // bytes, the user would wait the full two minutes for it.
  expect(await secondsOf(api.ensureLocalBytes('scan'))).toBe(0);
});

it.each([
  ['an outage', 'network', true],
  ['a full device', 'device_storage_full', true],
  ['a refusal', 'denied', false],
] as const)('opening a file retries its download after %s (%s): %s', async (_, errorCode, isTriedAgain) => {
  files.set('scan', { isUploaded: true });
  await leave('download', { ...dead, errorCode });
  await api.start();
  // Starting leaves a failed download alone; only opening the file revives it.
  expect(begun).toEqual([]);
  await pass(api.ensureLocalBytes('scan'));
  expect(local.has('scan')).toBe(isTriedAgain);
});

it('waits for a large file as long as it is arriving, and two minutes for one that stands still', async () => {
  files.set('scan', { isUploaded: true }).set('stuck', { isUploaded: true });
  move = ({ file, onProgress, signal }) =>
    new Promise((resolve, reject) => {
      // The promise for 'stuck' has no other way to settle.
      signal.addEventListener('abort', () => reject(abortError()));
      if (file.id === 'stuck') return;
      // Progress every 10 s stays within the 30 s in which a transfer counts as moving, so the
      // wait goes on past its limit of 120 s.
      for (let seconds = 10; seconds < 300; seconds += 10) setTimeout(onProgress, seconds * 1000, seconds / 300);
      setTimeout(() => {
        local.add('scan');
        resolve('success');
      }, 300_000);
    });
  await api.start();
  const [arriving, stuck] = ['scan', 'stuck'].map((id) => secondsOf(api.ensureLocalBytes(id)));
  expect([await arriving, await stuck]).toEqual([300, 120]);
});

it('lets nobody wait for a file while the server does not answer, but goes on trying', async () => {
  files.set('scan', { isUploaded: true });
  const arrive = move;
  move = async () => ({ outcome: 'retry', error: { code: 'network', message: 'no answer' } });
  await api.start();
  // The user may press again and again: each press gets new attempts, whatever has failed before.
  for (let press = 0; press < 3; press++) {
    begun = [];
    // The wait ends once two attempts have failed. Each press sets the count back to 0, so the
    // backoff starts from its short steps again.
    expect(await secondsOf(api.ensureLocalBytes('scan'))).toBeLessThan(5);
    expect(begun.length).toBeGreaterThan(1);
  }
  move = arrive;
  // No new press is needed: the row is still queued. `awaitTransfer` doesn't give up on a held-up
  // transfer as `ensureLocalBytes` does.
  await pass(api.awaitTransfer('scan', 'download'));
  expect(local).toContain('scan');
});

it('never parks an upload forever: nobody else may have the photo', async () => {
  for (const id of ['given up', 'aside', 'refused']) {
    files.set(id, { isUploaded: false });
    local.add(id);
  }
  const refused = { ...dead, errorCode: 'denied' } as const;
  await leave('upload', refused, 'given up');
  await leave('upload', refused, 'refused');
  await leave('upload', { ...refused, status: 'skipped', nextEligibleAt: PARKED_FOREVER }, 'aside');
  await api.start();
  await api.cancelTransfer('given up', 'upload');
  const statuses = async () => (await api.listTransfers()).map(({ fileId, status }) => `${fileId}: ${status}`).sort();
  // Starting has paused 'aside', which was parked forever, and cancelling an upload merely pauses
  // it. 'refused' stays failed until `resumeAll` retries the uploads that were given up.
  expect(await statuses()).toEqual(['aside: paused', 'given up: paused', 'refused: failed']);
  await api.resumeAll('upload');
  for (const id of ['aside', 'given up', 'refused'])
    expect(await pass(api.awaitTransfer(id, 'upload'))).toMatchObject({ status: 'succeeded' });
});

it('goes on at the next start with what can still arrive, and forgets the rest', async () => {
  files.set('there', { isUploaded: true }).set('waiting', { isUploaded: false }).set('lost', { isUploaded: false });
  files.set('without bytes', { isUploaded: false });
  for (const id of ['there', 'waiting', 'lost']) local.add(id);
  // Only 'lost' is taken up, as it has bytes but no transfer. 'waiting' has a row already, and
  // stays paused. 'without bytes' has a row too, but the sweep drops it because nothing is left to
  // send.
  unfinished = ['waiting', 'lost', 'without bytes'];
  await leave('upload', { status: 'succeeded' }, 'there');
  await leave('upload', { status: 'paused', nextEligibleAt: PARKED_FOREVER }, 'waiting');
  await leave('upload', dead, 'without bytes');
  await leave('download', { status: 'succeeded' }, 'gone');
  await leave('download', { status: 'succeeded', pinned: true }, 'pinned');
  await leave('download', { status: 'succeeded' }, 'there');
  await api.start();
  expect(await pass(api.awaitTransfer('lost', 'upload'))).toMatchObject({ status: 'succeeded' });
  expect(begun).toEqual(['upload lost']);
  // 'gone' is dropped since the server doesn't have it; 'pinned' is missing there as well, but its
  // pin exempts it from the sweep.
  expect(await keys()).toEqual(['download pinned', 'download there', 'upload lost', 'upload waiting']);
});

it('tells which transfers were given up, and retries one with all its attempts', async () => {
  files.set('scan', { isUploaded: false });
  const refused = { ...dead, errorCode: 'denied' } as const;
  await leave('upload', refused);
  await leave('upload', { ...refused, numRetries: 3, nextEligibleAt: PARKED_FOREVER }, 'later');
  // An unknown collection has no retry limit, which counts as 0: a failed row is then given up
  // even with 0 retries.
  await leave('upload', { ...refused, numRetries: 0, collection: 'from elsewhere' }, 'strange');
  await leave('upload', dead, 'cut off');
  const given = Object.fromEntries((await api.listTransfers()).map((row) => [row.fileId, row.deadLettered]));
  // 'later' has used 3 of 8 attempts. 'cut off' has used all 8, but died of an outage, which isn't
  // reported as given up.
  expect(given).toEqual({ scan: true, later: false, strange: true, 'cut off': false });
  move = async () => 'retry';
  local.add('scan');
  // Starts the coordinator alone: `api.start()` would also sweep away the uploads that have no
  // bytes here.
  await coordinator.start();
  await api.retryUpload('scan');
  // One failed attempt after the retry gives 1; had the old count been kept, it would be above 8.
  // `vi.waitFor` advances the faked clock itself.
  await vi.waitFor(async () => expect(await api.getUploadState('scan')).toMatchObject({ numRetries: 1 }));
});

it('retries a failed download to keep its file offline, and unpins the file without deleting it', async () => {
  files.set('scan', { isUploaded: true }).set('elsewhere', { isUploaded: false });
  await leave('download', dead);
  await coordinator.start();
  await api.setKeptOffline('scan', true);
  expect(await pass(api.awaitTransfer('scan', 'download'))).toMatchObject({ status: 'succeeded', pinned: true });
  // The download has succeeded, so this merely renews the pin; `begun` below shows that nothing
  // was fetched again.
  await api.setKeptOffline('scan', true);
  await api.setKeptOffline('scan', false);
  expect(await api.getDownloadState('scan')).toMatchObject({ status: 'succeeded', pinned: false });
  expect(begun).toEqual(['download scan']);

  await api.setKeptOffline('elsewhere', true);
  expect(await api.getDownloadState('elsewhere')).toMatchObject({ errorCode: 'awaiting_upload', pinned: true });
  files.set('elsewhere', { isUploaded: true });
  // Passes the pin of the parked row on to the queued download, so the file is still kept offline
  // once it arrives.
  await api.redriveDeferredDownloads();
  expect(await pass(api.awaitTransfer('elsewhere', 'download'))).toMatchObject({ status: 'succeeded', pinned: true });
});

it('refuses to send a file that the clinic does not have', async () => {
  // The collection is looked up before anything is queued, so the failure leaves no row behind.
  await expect(api.enqueueUpload('scan')).rejects.toThrow('[attachments] unknown collection for file scan');
  expect(await api.listTransfers()).toEqual([]);
});
