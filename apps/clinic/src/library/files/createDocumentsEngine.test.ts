import { randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { PATIENT_DOCUMENT_COLLECTION } from '@quorvelane/domain/fileCollections';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { startTestServer, type TestPerson, type TestServer } from '../../../../server/src/test/startTestServer';
import { openTestDatabase } from '../../../test/openTestDatabase';
import type { RunInOneTab } from '../../device/tabs/TabTracker';
import type { OngoingNotifications } from '../../device/transfers/Transfers';
import { createDocumentsEngine, type DocumentsEngine, type DocumentsServices } from './createDocumentsEngine';
import { createTrpcDownloadsApi } from './downloads/createTrpcDownloadsApi';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { createTrpcUploadsApi } from './uploads/createTrpcUploadsApi';
import { TransferKind } from './vocabulary';

const MB = 1024 * 1024;
const INSTALLATION = 'this installation';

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
  for (const cleanUp of cleanUps.splice(0).reverse()) await cleanUp();
  vi.unstubAllGlobals();
});
afterAll(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

/** As somebody picks it on the device. */
const pickFile = (bytes: number) => {
  const content = randomBytes(bytes);
  const path = join(folder, randomUUID());
  writeFileSync(path, content);
  return { content, path };
};

const nothing = async () => {};
const NO_NOTIFICATIONS: OngoingNotifications = {
  isSupported: false,
  start: async () => ({ ok: false }),
  update: async () => ({ ok: false }),
  stop: nothing,
  isActive: async () => false,
  createChannel: nothing,
  readPermission: async () => ({ granted: false, canAskAgain: false }),
  requestPermission: async () => ({ granted: false }),
};

/** The lock that one tab keeps. */
const makeTabLock = (): RunInOneTab => {
  let isFree = true;
  let last = Promise.resolve();
  return async (_name, work, signal) => {
    const isFirst = isFree;
    isFree = false;
    last = last.then(() => (signal.aborted ? undefined : work(new AbortController().signal)));
    return isFirst;
  };
};

type Options = { device?: ReturnType<typeof makeNodeDevice> } & Partial<DocumentsServices>;

/** One tab of somebody's device. */
const openTab = async ({ userId, api }: TestPerson, { device = makeDevice(), ...services }: Options = {}) => {
  const { db, powersync, insert } = await openTestDatabase();
  const engine = createDocumentsEngine(db, userId, {
    files: device.openUserFiles(userId),
    uploader: device.uploader,
    downloader: device.downloader,
    notifications: NO_NOTIFICATIONS,
    areTransferActionsEnabled: () => false,
    uploads: createTrpcUploadsApi(api),
    downloads: createTrpcDownloadsApi(api),
    getSessionId: async () => INSTALLATION,
    isOnline: () => true,
    isFirstSyncCompleted: () => true,
    onReturn: () => {},
    onFilesChange: (onChange, signal) => void powersync.onChange({ onChange }, { tables: ['files'], signal }),
    protectChanges: async () => {},
    runInOneTab: makeTabLock(),
    ...services,
  });
  cleanUps.push(async () => {
    await engine.stop();
    await powersync.close();
  });
  return {
    engine,
    db,
    /** Brings the file's row as the server has it. */
    sync: async (id: string) => {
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

/** A document of the clinic, whose bytes are still on their way. */
const addFile = () => {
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
      upload_initiated_by_session_id: INSTALLATION,
      created_at: now,
      updated_at: now,
    }),
  );
  return id;
};

const readCopy = async ({ engine }: { engine: DocumentsEngine }, id: string) => {
  const uri = await engine.cachedUri(id);
  return uri && readFileSync(fileURLToPath(uri));
};

it('brings a large file whole to a colleague, though the server ends in the middle, and sends no part twice', async () => {
  const [rana, sami] = [await openTab(clinic.members.rana), await openTab(clinic.members.sami)];
  const id = addFile();
  await Promise.all([rana.sync(id), sami.sync(id), rana.engine.start(), sami.engine.start()]);
  await sami.engine.requestDownload(id);
  const { content, path } = pickFile(12 * MB);
  const sent: string[] = [];
  let outage: Promise<void> | undefined;
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (...[url, request]: Parameters<typeof fetch>) => {
    if (request?.method !== 'PUT') return fetch(url, request);
    await outage;
    const answer = await fetch(url, request);
    if (answer.ok) sent.push(new URL(String(url)).searchParams.get('part') ?? '');
    outage ??= server.pause();
    return answer;
  });

  await rana.engine.stageUpload(id, path, PATIENT_DOCUMENT_COLLECTION);
  await rana.engine.enqueueUpload(id);
  await vi.waitFor(async () => expect((await rana.engine.getUploadState(id))?.numRetries).toBeGreaterThan(0));
  expect(sent.length).toBeLessThan(3);
  await server.restart();
  expect(await rana.engine.awaitTransfer(id, TransferKind.Upload)).toMatchObject({ status: 'succeeded' });
  expect(sent.toSorted()).toEqual(['1', '2', '3']);

  await sami.sync(id);
  expect(await sami.engine.awaitTransfer(id, TransferKind.Download)).toMatchObject({ status: 'succeeded' });
  expect(await readCopy(sami, id)).toEqual(content);
});
