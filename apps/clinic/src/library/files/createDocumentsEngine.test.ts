/*
 * Runs the documents engine end to end: engines with a Node device and a test database talk to a
 * running test server through its API. `openTab` builds one engine, and tabs that share a device
 * act as several tabs, or as later starts, of one user. Rows don't sync by themselves: a test
 * calls `sync` to copy a file's row from the server, and so decides when a tab learns of a change.
 * The server and the clinic are shared by all tests, while engines, devices, timers and stubs are
 * undone after each one.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { PATIENT_DOCUMENT_COLLECTION, PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import type { RunInOneTab } from '#/device/tabs/TabTracker';
import type { OngoingNotifications } from '#/device/transfers/Transfers';
import { openTestDatabase } from '#test/openTestDatabase';
import { restoreRows } from '../../../../server/src/restore/restoreRows';
import { startTestServer, type TestPerson, type TestServer } from '../../../../server/src/test/startTestServer';
import { createDocumentsEngine, type DocumentsEngine, type DocumentsServices } from './createDocumentsEngine';
import { createTrpcDownloadsApi } from './downloads/createTrpcDownloadsApi';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { makeTransfer } from './fixtures/makeTransfer';
import { transferKey } from './transferRules';
import { createTrpcUploadsApi } from './uploads/createTrpcUploadsApi';
import { type TransferErrorCode, TransferKind } from './vocabulary';

const MB = 1024 * 1024;

let server: TestServer;
let clinic: Awaited<ReturnType<typeof makeClinic>>;
const makeClinic = () => server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
const folder = mkdtempSync(join(tmpdir(), 'quorvelane-picked-'));
const cleanUps: (() => Promise<unknown>)[] = [];

beforeAll(async () => {
  server = await startTestServer();
  clinic = await makeClinic();
});
afterEach(async () => {
  // In reverse, so that an engine stops before the folder of its device is removed. This also
  // comes before the real timers are back, since a stopping engine clears intervals that it may
  // have set on the faked ones. `splice` empties the list for the next test.
  for (const cleanUp of cleanUps.splice(0).reverse()) await cleanUp();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});
afterAll(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

/** A file with random content, as a user picks it on the device. */
const pickFile = (bytes: number) => {
  const content = randomBytes(bytes);
  const path = join(folder, randomUUID());
  writeFileSync(path, content);
  return { content, path };
};

const nothing = async () => {};
const NO_NOTIFICATIONS: OngoingNotifications = {
  isSupported: false,
  drawSoon: () => () => {},
  start: async () => ({ ok: false }),
  update: async () => ({ ok: false }),
  stop: nothing,
  isActive: async () => false,
  createChannel: nothing,
  readPermission: async () => ({ granted: false, canAskAgain: false }),
  requestPermission: async () => ({ granted: false }),
};

/** Stands for the browser's lock: the next tab gets its turn when the one before has ended. */
const makeTabLock = (): RunInOneTab => {
  let isFree = true;
  let last = Promise.resolve();
  return async (_name, work, signal) => {
    // Only the first caller gets true, upon which its `start` waits until the transfers run. The
    // others get false at once, while their work waits in the chain.
    const isFirst = isFree;
    isFree = false;
    // A tab that was stopped while it waited is passed over. The signal given to the work never
    // aborts, so here no turn is taken away from a tab.
    last = last.then(() => (signal.aborted ? undefined : work(new AbortController().signal)));
    // The first work is queued before this promise resolves. `start` relies on that order: it
    // awaits `begun`, which is set when the work is called.
    return isFirst;
  };
};

/**
 * Services given here replace the defaults below. Without a common `runInOneTab`, each tab has a
 * lock of its own and does transfers itself, even on a shared device.
 */
type Options = { device?: ReturnType<typeof makeNodeDevice> } & Partial<DocumentsServices>;

/** One tab of somebody's device. */
const openTab = async ({ userId, api }: TestPerson, { device = makeDevice(), ...services }: Options = {}) => {
  // Each tab gets its own database, also on a shared device, so a row has to be synced to every
  // tab that should know the file.
  const { db, powersync, insert } = await openTestDatabase();
  const engine = createDocumentsEngine(db, userId, {
    files: device.openUserFiles(userId),
    uploader: device.uploader,
    downloader: device.downloader,
    notifications: NO_NOTIFICATIONS,
    areTransferActionsEnabled: () => false,
    uploads: createTrpcUploadsApi(api),
    downloads: createTrpcDownloadsApi(api),
    isOnline: () => true,
    isFirstSyncCompleted: () => true,
    onReturn: () => {},
    // Passes on the database's own change events, so that a `sync` also makes a running engine
    // look again for deferred downloads and stalled uploads.
    onFilesChange: (onChange, signal) => void powersync.onChange({ onChange }, { tables: ['files'], signal }),
    protectChanges: async () => {},
    runInOneTab: makeTabLock(),
    ...services,
  });
  // The engine ends first, since its last steps may still use the database. Where a test has
  // stopped the engine itself, `stop` runs a second time here.
  cleanUps.push(async () => {
    await engine.stop();
    await powersync.close();
  });
  return {
    engine,
    db,
    /** Brings the file's row as the server has it. */
    sync: async (id: string) => {
      // Deleting first lets the server's row replace an older one, and lets a file vanish here
      // that the server no longer has.
      await db.deleteFrom('files').where('id', '=', id).execute();
      const [row] = server.services.rows.find('files', { id });
      if (row) await insert('files', row);
    },
  };
};

const makeDevice = () => {
  const device = makeNodeDevice();
  cleanUps.push(device.remove);
  return device;
};

/** Adds a document to the clinic whose file isn't uploaded yet. */
const addFile = (more: object = {}) => {
  const id = randomUUID();
  const { organizationId } = clinic;
  const now = new Date().toISOString();
  server.services.store.transaction(() =>
    server.services.rows.write('files', {
      id,
      organization_id: organizationId,
      collection: PATIENT_DOCUMENT_COLLECTION,
      storage_path: `${organizationId}/${PATIENT_DOCUMENT_COLLECTION}/${id}`,
      mime_type: 'image/png',
      upload_status: 'queued',
      created_at: now,
      updated_at: now,
      ...more,
    }),
  );
  return id;
};

/** As a server that was restored from a copy without them. */
const loseFiles = () => {
  // The rows in `files` stay, and still say that the uploads succeeded. The tests then have the
  // server find out that the bytes are missing.
  rmSync(join(server.dataDir, 'objects'), { recursive: true });
  server.services.store.sqlite.exec('delete from objects');
};

/**
 * Compares the stored bytes themselves, since a transfer's state alone doesn't prove that the
 * right content is there.
 */
const hasCopy = async ({ engine }: { engine: DocumentsEngine }, id: string, content: Buffer) => {
  const uri = await engine.cachedUri(id);
  return uri !== null && content.equals(readFileSync(fileURLToPath(uri)));
};

it('brings a large file to a colleague though the server restarts meanwhile, and sends no part twice', async () => {
  const [rana, sami] = [await openTab(clinic.members.rana), await openTab(clinic.members.sami)];
  const id = addFile();
  await Promise.all([rana.sync(id), sami.sync(id), rana.engine.start(), sami.engine.start()]);
  // Asked for before there is anything to fetch, so the download has to wait for the upload.
  await sami.engine.requestDownload(id);
  const { content, path } = pickFile(12 * MB);
  const sent: string[] = [];
  let outage: Promise<void> | undefined;
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (...[url, request]: Parameters<typeof fetch>) => {
    if (request?.method !== 'PUT') return fetch(url, request);
    // Until the first part is accepted there is nothing to wait for. Parts that start later wait
    // for the pause, so they meet a server that is down instead of racing it.
    await outage;
    const answer = await fetch(url, request);
    if (answer.ok) sent.push(new URL(String(url)).searchParams.get('part') ?? '');
    // `??=` pauses the server once only. After the restart the promise is long settled, and the
    // remaining parts pass.
    outage ??= server.pause();
    return answer;
  });

  await rana.engine.stageUpload(id, path, PATIENT_DOCUMENT_COLLECTION);
  await rana.engine.enqueueUpload(id);
  // A counted retry shows that the outage has really hit an attempt.
  await vi.waitFor(async () => expect((await rana.engine.getUploadState(id))?.numRetries).toBeGreaterThan(0));
  // At least one of the three parts must still be missing, or the restart would prove nothing.
  expect(sent.length).toBeLessThan(3);
  await server.restart();
  expect(await rana.engine.awaitTransfer(id, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
  // Parts may arrive in any order, hence the sorting. One that was accepted before the outage and
  // sent again after it would be listed twice.
  expect(sent.toSorted()).toEqual(['1', '2', '3']);

  // The changed row wakes the download that was requested at the beginning.
  await sami.sync(id);
  expect(await sami.engine.awaitTransfer(id, TransferKind.Download)).toMatchObject({ status: 'succeeded' });
  expect(await hasCopy(sami, id, content)).toBe(true);
});

it('does in one tab what the others ask for, and in the next one when that tab is closed', async () => {
  const { rana } = clinic.members;
  // Both tabs share the lock, so the second gets its turn only when the first has stopped.
  const [device, runInOneTab] = [makeDevice(), makeTabLock()];
  // Being offline keeps the upload from starting before the other tab has paused it.
  let isOnline = false;
  const options = { runInOneTab, isOnline: () => isOnline };
  const first = await openTab(rana, { device, ...options });
  const second = await openTab(rana, { device: device.reopen(), ...options });
  const id = addFile();
  await Promise.all([first, second].map(({ sync }) => sync(id)));
  // The order matters: the tab that starts first does the work, and the second only stores its
  // requests.
  await first.engine.start();
  await second.engine.start();
  const { path } = pickFile(1000);
  await second.engine.stageUpload(id, path, PATIENT_DOCUMENT_COLLECTION);
  await second.engine.enqueueUpload(id);
  await first.engine.pauseUpload(id);
  // From now on only the pause, which was asked for in the other tab, holds the upload back.
  isOnline = true;
  await second.engine.tick();
  expect(await second.engine.getUploadState(id)).toMatchObject({ status: 'paused' });

  // Ends the first tab's turn and closes its files, which is why the next call on it rejects. The
  // upload below can therefore only be done by the second tab.
  await first.engine.stop();
  await expect(first.engine.listTransfers()).rejects.toThrow();
  await second.engine.resumeUpload(id);
  expect(await second.engine.awaitTransfer(id, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
});

/** Rana's device with a document that was uploaded from it, and one that a colleague has uploaded. */
const useDevice = async () => {
  const device = makeDevice();
  // The colleague gets no `device` here and so has one of his own. Otherwise there would be
  // nothing to download.
  const [rana, sami] = [await openTab(clinic.members.rana, { device }), await openTab(clinic.members.sami)];
  const [own, theirs] = [addFile(), addFile()];
  for (const [tab, id] of [
    [rana, own],
    [sami, theirs],
  ] as const) {
    await tab.sync(id);
    await tab.engine.start();
    await tab.engine.stageUpload(id, pickFile(1000).path, PATIENT_DOCUMENT_COLLECTION);
    await tab.engine.enqueueUpload(id);
    expect(await tab.engine.awaitTransfer(id, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
  }
  // The row has to say that the file was uploaded before its bytes can be fetched. Afterwards the
  // device holds the bytes of both documents.
  await rana.sync(theirs);
  await rana.engine.ensureLocalBytes(theirs);
  return { device, rana, own, theirs };
};

it('makes room by removing copies of what the server has, and nothing else', async () => {
  const { rana, own, theirs } = await useDevice();
  const waiting = addFile();
  // Keeps the third file unsent for the rest of the test.
  await rana.engine.pauseAll(TransferKind.Upload);
  await rana.sync(waiting);
  await rana.engine.stageUpload(waiting, pickFile(500).path, PATIENT_DOCUMENT_COLLECTION);
  await rana.sync(own);
  await rana.engine.setKeptOffline(own, true);
  await rana.engine.awaitTransfer(own, TransferKind.Download);
  // 1000 bytes are kept offline, 500 are staged but not sent, and the colleague's 1000 are a plain
  // copy. The staged file counts as pending although nobody has enqueued it.
  expect(await rana.engine.getCacheUsage()).toMatchObject({ totalFiles: 3, pendingBytes: 500, pinnedBytes: 1000 });

  const fileIds = (await rana.engine.listCachedFiles()).map(({ fileId }) => fileId);
  expect(fileIds.toSorted()).toEqual([own, theirs, waiting].toSorted());
  // All three are asked for, but one is kept offline and the bytes of another are nowhere else. So
  // only the colleague's document goes, with its 1000 bytes.
  expect(await rana.engine.evictCache({ fileIds })).toEqual({ freedBytes: 1000, evictedFiles: 1 });
  expect(await Promise.all([own, theirs, waiting].map(rana.engine.cachedUri))).toEqual([
    expect.any(String),
    null,
    expect.any(String),
  ]);
  // What was evicted isn't lost: it can be fetched again from the server.
  await rana.engine.ensureLocalBytes(theirs);
  expect(await rana.engine.cachedUri(theirs)).not.toBeNull();
});

it('evicts no copy that another tab needs again meanwhile, and tells that tab of what it evicts', async () => {
  const { device, rana, own, theirs } = await useDevice();
  // This tab is never started. What it asks for reaches the first one through the files that both
  // have open.
  const other = await openTab(clinic.members.rana, { device: device.reopen() });
  const hears = vi.fn();
  other.engine.watch(hears);
  for (const id of [own, theirs]) await other.sync(id);
  // Tells whether the copy went. An eviction that is refused changes nothing, so this can be asked
  // again after each step.
  const isFreed = async () => {
    const { evictedFiles } = await rana.engine.evictCache({ fileIds: [theirs] });
    return evictedFiles === 1;
  };
  // Without the pause, the upload could be over before the eviction is tried, and would no longer
  // need the bytes.
  await rana.engine.pauseAll(TransferKind.Upload);
  await other.engine.enqueueUpload(theirs);
  expect(await isFreed()).toBe(false);
  // Takes back the first reason to keep the copy, so that the next refusal can only come from
  // keeping it offline.
  await other.engine.discardUpload(theirs);
  await other.engine.setKeptOffline(theirs, true);
  expect(await isFreed()).toBe(false);
  await other.engine.setKeptOffline(theirs, false);
  // The steps above have called the listener too. From here on, a call must come from the
  // eviction.
  hears.mockClear();
  expect(await isFreed()).toBe(true);
  await vi.waitFor(() => expect(hears).toHaveBeenCalled());
  // The finished download has to go together with its bytes. If it stayed, this tab would take the
  // file for present.
  expect([await other.engine.getDownloadState(theirs), await other.engine.cachedUri(theirs)]).toEqual([null, null]);
  await other.engine.ensureLocalBytes(theirs);
  expect(await rana.engine.cachedUri(theirs)).not.toBeNull();
});

it('keeps a profile picture that was uploaded from this device, also after the next start', async () => {
  const { rana } = clinic.members;
  const [device, collection] = [makeDevice(), PROFILE_PICTURE_COLLECTION];
  const first = await openTab(rana, { device });
  const id = addFile({ organization_id: null, owner_user_id: rana.userId, collection });
  await first.sync(id);
  await first.engine.start();
  const { path, content } = pickFile(1000);
  await first.engine.stageUpload(id, path, collection);
  await first.engine.enqueueUpload(id);
  expect(await first.engine.awaitTransfer(id, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
  await first.engine.stop();

  // Three days on, the next start drops the finished transfer, as the empty list below shows. From
  // then on no transfer tells that this copy is to be kept.
  const later = Date.now() + 3 * DAY_MS;
  vi.spyOn(Date, 'now').mockReturnValue(later);
  const next = await openTab(rana, { device: device.reopen() });
  await next.sync(id);
  await next.engine.start();
  expect(await next.engine.listTransfers()).toEqual([]);
  // Even when asked for by its id, the picture must stay, since its collection is pinned by
  // default.
  await next.engine.evictCache({ fileIds: [id] });
  expect(await hasCopy(next, id, content)).toBe(true);
});

it('removes copies of files that are gone at the next start, but keeps unsent files until their row is back', async () => {
  const { device, rana, own, theirs } = await useDevice();
  const waiting = addFile();
  await rana.sync(waiting);
  await rana.engine.pauseAll(TransferKind.Upload);
  await rana.engine.stageUpload(waiting, pickFile(500).path, PATIENT_DOCUMENT_COLLECTION);
  await rana.engine.enqueueUpload(waiting);
  // Opened apart from the engine, so that it can still be read when the engine has stopped and
  // closed its own files.
  const { renditions } = device.openUserFiles(clinic.members.rana.userId);
  await renditions.copyFrom(theirs, pickFile(100).path);
  await rana.engine.stop();

  /** The next start, without a single row of a file. */
  const restart = async (isFirstSyncCompleted: boolean) => {
    // A new tab has an empty database, and nothing is synced into it before the start.
    const tab = await openTab(clinic.members.rana, {
      device: device.reopen(),
      isFirstSyncCompleted: () => isFirstSyncCompleted,
    });
    await tab.engine.start();
    const { attachments } = device.openUserFiles(clinic.members.rana.userId);
    const stats = await Promise.all([own, theirs, waiting].map((id) => attachments.stat(`patient_document/${id}`)));
    return { ...tab, isThere: stats.map((stat) => stat !== null) };
  };
  // Before the first sync, missing rows may still arrive, so nothing may be removed yet.
  const unsynced = await restart(false);
  expect(unsynced.isThere).toEqual([true, true, true]);
  // Each tab here has its own lock, so two running engines would work on the same files at once.
  await unsynced.engine.stop();
  const synced = await restart(true);
  // Now a missing row means that the file is gone. Both copies and the rendition are removed, but
  // not the unsent file, whose bytes nobody else has.
  expect(synced.isThere).toEqual([false, false, true]);
  expect(await renditions.list()).toEqual([]);

  // The pause was set before two restarts and has to be lifted first. Then the returned row lets
  // the upload go on.
  await synced.engine.resumeAll(TransferKind.Upload);
  await synced.sync(waiting);
  expect(await synced.engine.awaitTransfer(waiting, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
});

it('keeps a photo that was sent but whose document was refused, so that the user can still save it', async () => {
  const { device, rana, own, theirs } = await useDevice();
  await rana.engine.stop();
  const next = await openTab(clinic.members.rana, { device: device.reopen() });
  // The new database has no row in `files`, so this refused change is all that still names the
  // photo. It has to be there before the start, which is when copies without a row are removed.
  // The colleague's document is named nowhere and goes.
  const value = JSON.stringify({ file_id: own, name: 'صورة' });
  await next.db
    .insertInto('refused_changes')
    .values({ id: '1', table_name: 'patient_documents', operation: 'insert', value } as never)
    .execute();
  await next.engine.start();
  const { attachments } = device.openUserFiles(clinic.members.rana.userId);
  const stats = await Promise.all([own, theirs].map((id) => attachments.stat(`patient_document/${id}`)));
  expect(stats.map((stat) => stat !== null)).toEqual([true, false]);
});

it('stops the upload of a file that is deleted here, and removes all its bytes', async () => {
  const { device, rana, own, theirs } = await useDevice();
  const { attachments, renditions, staging } = device.openUserFiles(clinic.members.rana.userId);
  const under = addFile();
  await rana.sync(under);
  const sent: (AbortSignal | null | undefined)[] = [];
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (...[url, request]: Parameters<typeof fetch>) => {
    if (request?.method !== 'PUT') return fetch(url, request);
    sent.push(request.signal);
    // Never answers, and fails only when the request is aborted. So the upload is certainly still
    // running when its file is deleted.
    return new Promise((_, reject) => request.signal?.addEventListener('abort', () => reject(request.signal?.reason)));
  });
  await rana.engine.stageUpload(under, pickFile(1000).path, PATIENT_DOCUMENT_COLLECTION);
  await rana.engine.enqueueUpload(under);
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  // Leaves a second copy under a readable name for other applications. Together with the rendition
  // below, the file then has bytes in three places that must all be cleared.
  const staged = await rana.engine.stagedUri(theirs, 'صورة أشعة.png');
  expect(staged).toMatch(/\.png$/);
  await renditions.copyFrom(theirs, staged ?? '');

  const deleted = [own, theirs, under];
  await rana.db.deleteFrom('files').where('id', 'in', deleted).execute();
  await rana.engine.forgetFiles(deleted);
  expect(await rana.engine.listTransfers()).toEqual([]);
  expect(await attachments.list(PATIENT_DOCUMENT_COLLECTION)).toEqual([]);
  expect([await renditions.list(), await staging?.list(theirs)]).toEqual([[], []]);
  // Gives the engine a chance to start the upload again. The single, aborted signal shows that no
  // second request was made.
  await rana.engine.tick();
  expect(sent.map((signal) => signal?.aborted)).toEqual([true]);
});

it('marks only unsent uploads as failed before the device is wiped', async () => {
  const { rana, own } = await useDevice();
  const waiting = addFile();
  // Brings the row up to date, so that a change from `succeeded` to `failed` would show.
  await rana.sync(own);
  await rana.sync(waiting);
  await rana.engine.pauseAll(TransferKind.Upload);
  await rana.engine.stageUpload(waiting, pickFile(500).path, PATIENT_DOCUMENT_COLLECTION);
  await rana.engine.enqueueUpload(waiting);
  await rana.engine.giveUpUploads();
  // Reads the table `files` and not the transfers, since it is the row by which colleagues learn
  // that they needn't wait.
  const files = await rana.db.selectFrom('files').select(['id', 'upload_status']).execute();
  const statuses = Object.fromEntries(files.map((file) => [file.id, file.upload_status]));
  expect(statuses).toMatchObject({ [own]: 'succeeded', [waiting]: 'failed' });
});

it('retries uploads that failed in an outage: at the start, when the network is back, and every minute', async () => {
  // Only intervals are faked, so the minute can be skipped while requests and the waits between
  // attempts run in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const { rana } = clinic.members;
  const device = makeDevice();
  // The engine hands over its listener during `start`. Calling it later stands for the network
  // coming back.
  let comeBack = () => {};
  const onReturn = (listener: () => void) => {
    comeBack = listener;
  };
  const tab = await openTab(rana, { device, onReturn });
  const { transfers } = device.reopen().openUserFiles(rana.userId);
  // Stages real bytes, then writes the transfer as one that has used up its 8 attempts. It can
  // succeed as soon as something retries it, but won't go on by itself.
  const giveUp = async (errorCode: TransferErrorCode) => {
    const id = addFile();
    await tab.sync(id);
    await tab.engine.stageUpload(id, pickFile(500).path, PATIENT_DOCUMENT_COLLECTION);
    const row = makeTransfer({ fileId: id, kind: 'upload', status: 'failed', numRetries: 8, errorCode });
    await transfers.update(transferKey(id, 'upload'), () => JSON.stringify(row));
    return id;
  };
  const succeeds = async (id: string) =>
    vi.waitFor(async () => expect(await tab.engine.getUploadState(id)).toMatchObject({ status: 'succeeded' }));
  // The first error counts as an outage and is retried at the start. The second is a refusal,
  // which none of the three occasions may retry.
  const [unknown, refused] = [await giveUp('not_found'), await giveUp('denied')];
  await tab.engine.start();
  await succeeds(unknown);
  const cutOff = await giveUp('network');
  comeBack();
  await succeeds(cutOff);
  // Fails after the start and without any event, so only the timer can pick it up.
  const unstored = await giveUp('network');
  await vi.advanceTimersByTimeAsync(MINUTE_MS);
  await succeeds(unstored);
  expect(await tab.engine.getUploadState(refused)).toMatchObject({ status: 'failed', numRetries: 8 });
});

it('sends a photo of which a power cut has left only its row and its bytes', async () => {
  const device = makeDevice();
  const id = addFile({ upload_initiated_by_session_id: 'an id that was lost, too' });
  const { path, content } = pickFile(1000);
  const { attachments } = device.openUserFiles(clinic.members.rana.userId);
  // Writes the bytes without staging or enqueuing them, so no transfer exists. The engine has to
  // conclude from the unfinished row and the stored bytes that the file is still to be sent.
  await attachments.copyFrom(`${PATIENT_DOCUMENT_COLLECTION}/${id}`, path);
  const [rana, sami] = [await openTab(clinic.members.rana, { device }), await openTab(clinic.members.sami)];
  await Promise.all([rana.sync(id), sami.sync(id)]);
  await rana.engine.start();
  await vi.waitFor(() => expect(server.services.rows.read('files', id)?.upload_status).toBe('succeeded'));
  await sami.sync(id);
  await sami.engine.start();
  await sami.engine.ensureLocalBytes(id);
  expect(await hasCopy(sami, id, content)).toBe(true);
});

describe('behind a proxy that refuses long requests', () => {
  /** Resolves with what arrives, and with what was refused, in bytes. */
  const limitTo = (limit: number) => {
    // Read anew at each request, so a test can raise the limit or empty the lists while the engine
    // runs.
    const line = { limit, arrived: [] as number[], refused: [] as number[] };
    const { fetch } = globalThis;
    vi.stubGlobal('fetch', async (...[url, request]: Parameters<typeof fetch>) => {
      if (request?.method !== 'PUT') return fetch(url, request);
      const { size } = request.body as Blob;
      const isRefused = size > line.limit;
      (isRefused ? line.refused : line.arrived).push(size);
      // Answers in the proxy's place, with HTML, and the server never sees the request.
      return isRefused ? new Response('<html>', { status: 413 }) : fetch(url, request);
    });
    return line;
  };
  // Also resolves when the upload has failed for good, so that a test can look at its error.
  const add = async ({ engine, sync }: Awaited<ReturnType<typeof openTab>>, bytes: number) => {
    const id = addFile();
    await sync(id);
    await engine.stageUpload(id, pickFile(bytes).path, PATIENT_DOCUMENT_COLLECTION);
    await engine.enqueueUpload(id);
    return engine.awaitTransfer(id, TransferKind.Upload);
  };

  it('sends photos in parts that pass one that nobody has set up, and finds that out once', async () => {
    const line = limitTo(MB);
    const tab = await openTab(clinic.members.rana);
    await tab.engine.start();
    expect(await add(tab, 2.5 * MB)).toMatchObject({ status: 'succeeded' });
    expect(await add(tab, 6 * MB)).toMatchObject({ status: 'succeeded' });
    // One refusal for both files: the second, larger one starts with a part size that has passed
    // before.
    expect(line.refused).toHaveLength(1);
  });

  it('tells of it, tries one of the files every quarter of an hour, and sends all once they can pass', async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    // Even the 2000 bytes of a small photo are too many here, and the engine doesn't cut them into
    // parts that would pass.
    const line = limitTo(1000);
    const tab = await openTab(clinic.members.rana);
    await tab.engine.start();
    for (let count = 0; count < 3; count++) expect(await add(tab, 2000)).toMatchObject({ errorCode: 'blocked' });
    const failed = async () => (await tab.engine.listTransfers()).filter(({ deadLettered }) => deadLettered).length;
    expect(await failed()).toBe(3);
    // Forgets the refusals of the first attempts, so that only later tries are counted.
    line.refused = [];
    // The timer for outages fires 14 times meanwhile, and must leave the blocked files alone.
    await vi.advanceTimersByTimeAsync(14 * MINUTE_MS);
    expect(line.refused).toEqual([]);
    await vi.advanceTimersByTimeAsync(MINUTE_MS);
    // Waits for both, the try and its failure. Otherwise the next line could count while the try
    // is still running.
    await vi.waitFor(async () => expect([line.refused.length > 0, await failed()]).toEqual([true, 3]));
    // One file may be refused more than once, but three refusals would suggest that every file was
    // tried.
    expect(line.refused.length).toBeLessThan(3);

    line.limit = MB;
    // The next try gets through, and its arrival makes the engine send the other two at once,
    // without another quarter of an hour for each.
    await vi.advanceTimersByTimeAsync(15 * MINUTE_MS);
    await vi.waitFor(() => expect(line.arrived).toEqual([2000, 2000, 2000]));
    await vi.waitFor(async () => expect(await failed()).toBe(0));
  });
});

it('sends a photo again that the server has lost since, also after the next start', async () => {
  const { rana } = clinic.members;
  const device = makeDevice();
  const first = await openTab(rana, { device });
  const id = addFile();
  await first.sync(id);
  await first.engine.start();
  const { path, content } = pickFile(1000);
  await first.engine.stageUpload(id, path, PATIENT_DOCUMENT_COLLECTION);
  await first.engine.enqueueUpload(id);
  expect(await first.engine.awaitTransfer(id, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
  await first.engine.stop();

  const { services } = server;
  const { rows } = services;
  loseFiles();
  const { id: _, ...file } = { ...rows.read('files', id) };
  const value = { ...file, updated_at: new Date().toISOString() };
  expect(restoreRows(services, rana.userId, [{ table_name: 'files', id, value }])).toEqual([]);
  // The server finds out by itself that the restored row has no bytes, and asks for them by
  // setting it back to `queued`.
  await vi.waitFor(() => expect(rows.read('files', id)?.upload_status).toBe('queued'));

  // The device must still hold the bytes an hour after the upload, or it would have nothing to
  // send.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + HOUR_MS);
  const next = await openTab(rana, { device: device.reopen() });
  await next.sync(id);
  // Nobody enqueues the file again: the start alone has to notice that the server wants it.
  await next.engine.start();
  await vi.waitFor(() => expect(rows.read('files', id)?.upload_status).toBe('succeeded'));
  const sami = await openTab(clinic.members.sami);
  await sami.sync(id);
  await sami.engine.start();
  await sami.engine.ensureLocalBytes(id);
  expect(await hasCopy(sami, id, content)).toBe(true);
});

it('sends a photo that the server has lost from a colleague who had opened it, if nobody else comes back', async () => {
  const { rana, sami } = clinic.members;
  const sender = await openTab(rana);
  const colleague = await openTab(sami);
  const id = addFile();
  const { path, content } = pickFile(1000);
  await sender.sync(id);
  await sender.engine.start();
  await sender.engine.stageUpload(id, path, PATIENT_DOCUMENT_COLLECTION);
  await sender.engine.enqueueUpload(id);
  await sender.engine.awaitTransfer(id, TransferKind.Upload);
  // The sender doesn't come back, so the colleague's downloaded copy is the only one left once the
  // server loses its own.
  await sender.engine.stop();
  await colleague.sync(id);
  await colleague.engine.start();
  await colleague.engine.ensureLocalBytes(id);
  expect(await hasCopy(colleague, id, content)).toBe(true);

  loseFiles();
  const { services } = server;
  const status = () => services.rows.find('files', { id })[0]?.upload_status;
  services.objects.noteRestored(id);
  // Runs the server's check at once instead of waiting for it. It finds the bytes missing and sets
  // the row back.
  await services.objects.tidy(new AbortController().signal);
  expect(status()).toBe('queued');
  await colleague.sync(id);
  // Who may not send it has no failed upload either.
  await colleague.engine.recoverStalledUploads();
  expect(await colleague.engine.getUploadState(id)).toBeNull();
  const right = { user_id: sami.userId, organization_id: clinic.organizationId, resource: 'patients', action: 'edit' };
  await colleague.db
    .insertInto('resolved_permissions')
    .values({ id: 'edit', ...right })
    .execute();
  // The engine listens to changes of `files` only, so the new permission takes effect when the
  // file's row changes next.
  await colleague.sync(id);
  await vi.waitFor(() => expect(status()).toBe('succeeded'));
});
