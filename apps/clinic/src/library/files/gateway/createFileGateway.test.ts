/*
 * Runs the gateway against a test database and reads the rows back, so the queries, the mapping to
 * `FileRecord` and the delayed writing of statuses are checked together. Each test gets its own
 * database and gateway, because the gateway remembers the statuses that it has handed over and
 * those that wait. Statuses go in through `reflectTransfer`: the end of an upload is written by
 * the time that resolves, other statuses only after a second or by `flushReflected`. `standings`
 * then shows what has reached the two tables.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { makeTransfer } from '../fixtures/makeTransfer';
import { newTransfer } from '../transferRules';
import type { TransferKind, TransferStatus } from '../vocabulary';
import { createFileGateway, type FileGateway } from './createFileGateway';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
let gateway: FileGateway;
beforeEach(async () => {
  clinic = await openTestDatabase();
  gateway = createFileGateway(clinic.db);
});
afterEach(async () => {
  vi.useRealTimers();
  await clinic.powersync.close();
});

const scan = {
  id: 'scan',
  organization_id: 'clinic',
  collection: 'patient_document',
  storage_bucket: 'patient_documents',
  storage_path: 'clinic/patient_document/scan',
  mime_type: 'image/jpeg',
  size_bytes: 12,
  upload_status: 'queued',
  upload_initiated_by_session_id: 'this device',
};

it('reads a row of `files` as a `FileRecord`', async () => {
  await clinic.insert('files', scan);
  expect(await gateway.getFile('scan')).toMatchObject({
    id: 'scan',
    organizationId: 'clinic',
    collection: 'patient_document',
    storage: {
      provider: 'supabase-bucket',
      bucket: 'patient_documents',
      path: 'clinic/patient_document/scan',
      url: null,
    },
    mimeType: 'image/jpeg',
    sizeBytes: 12,
    contentHash: null,
    uploadStatus: 'queued',
  });
  // Without a bucket in the row, the one of the collection is used, here `profile_pictures`. An
  // owner is enough where there is no organization.
  await clinic.insert('files', {
    ...scan,
    id: 'face',
    organization_id: null,
    owner_user_id: 'noor',
    collection: 'profile_picture',
    storage_bucket: null,
  });
  expect(await gateway.getFile('face')).toMatchObject({
    organizationId: null,
    storage: { bucket: 'profile_pictures' },
  });
});

// Each case changes one column of a row that could be read, so that column alone explains the
// null. `toString` is a name that plain objects inherit, which a bare lookup by collection would
// find. The last three ids are refused by their characters, before the database is asked.
it.each([
  ['no stored object', { storage_path: '' }],
  ['nobody whose it is', { organization_id: null }],
  ['no collection', { collection: null }],
  ['a collection from elsewhere', { collection: 'toString' }],
  ['been deleted', { deleted_at: '2026-01-01T00:00:00.000Z' }],
  ['an id that leads out of its folder', { id: '../../x' }],
  ['an id that leads out on Windows', { id: 'a\\b' }],
  ['an id that is the folder above', { id: '..' }],
])('knows no file that has %s', async (_, change) => {
  const row = { ...scan, ...change };
  await clinic.insert('files', row);
  expect(await gateway.getFile(row.id)).toBeNull();
});

it('lists the files that the server lacks, whichever device began their upload', async () => {
  await clinic.insert(
    'files',
    scan,
    { ...scan, id: 'running', upload_status: 'processing' },
    { ...scan, id: 'failed', upload_status: 'failed' },
    { ...scan, id: 'there', upload_status: 'succeeded' },
    { ...scan, id: 'of another device', upload_initiated_by_session_id: 'another' },
    { ...scan, id: 'deleted', deleted_at: '2026-01-01T00:00:00.000Z' },
    { ...scan, id: 'face', collection: 'profile_picture' },
    { ...scan, id: 'unknown', collection: 'films' },
  );
  const found = (await gateway.listUnfinishedUploads()).map(({ fileId, collection }) => `${collection}/${fileId}`);
  // Sorted, since the query sets no order. `films` is missing because it isn't one of the
  // application's collections.
  expect(found.sort()).toEqual([
    'patient_document/failed',
    'patient_document/of another device',
    'patient_document/running',
    'patient_document/scan',
    'profile_picture/face',
  ]);
});

it('stores the size that an attempt has found out, and nothing else', async () => {
  await clinic.insert('files', scan);
  // A patch without a size returns before it writes; with one, the type beside it is ignored.
  await gateway.applyFilePatch('scan', { mimeType: 'text/html' });
  await gateway.applyFilePatch('scan', { sizeBytes: 99, mimeType: 'text/html' });
  expect(await gateway.getFile('scan')).toMatchObject({ sizeBytes: 99, mimeType: 'image/jpeg' });
});

const reflect = (status: TransferStatus, numRetries = 0, kind: TransferKind = 'upload') => {
  const row = newTransfer({
    fileId: 'scan',
    kind,
    collection: 'patient_document',
    urgency: 'delayed',
    pinned: false,
    isExplicitlyRequested: false,
    sessionId: null,
    now: 0,
  });
  // Only a failed transfer gets an error text here, so `upload_error` tells which status was
  // written.
  const error = status === 'failed' ? 'no room' : null;
  return gateway.reflectTransfer('scan', kind, { ...row, status, numRetries, error });
};
/**
 * Joins the three columns of the first row in each table, with null as an empty string: `queued,,`
 * is a queued row without an error or a count. A table without rows gives undefined.
 */
const standings = async () =>
  Object.fromEntries(
    await Promise.all(
      (['files', 'patient_documents'] as const).map(async (table) => {
        const row = await clinic.db
          .selectFrom(table)
          .select(['upload_status', 'upload_error', 'num_retries'])
          .executeTakeFirst();
        return [table, row && Object.values(row).join()];
      }),
    ),
  );

it.each([
  ['waits for the network', 'failed', 'network', 'queued'],
  ['was refused', 'failed', 'denied', 'failed'],
  ['was refused, and given up', 'paused', 'denied', 'failed'],
  ['was paused in an outage', 'paused', 'network', 'queued'],
  ['was paused', 'paused', null, 'queued'],
] as const)('writes the status for colleagues of an upload that %s', async (_what, status, errorCode, expected) => {
  await clinic.insert('files', { ...scan, upload_status: 'processing' });
  await gateway.reflectTransfer('scan', 'upload', makeTransfer({ kind: 'upload', status, errorCode }));
  // `failed` is written already, but `queued` isn't final and would wait for the timer. The row
  // begins as `processing`, so either result is a change.
  await gateway.flushReflected();
  expect(await standings()).toMatchObject({ files: `${expected},,0` });
});

it("writes an upload's end at once to the file and its document, and never a download's", async () => {
  await clinic.insert('files', scan);
  await clinic.insert('patient_documents', { id: 'document', file_id: 'scan', upload_status: 'queued' });
  // A download returns before it reaches the coalescer, so there is nothing to flush.
  await reflect('failed', 1, 'download');
  expect(await standings()).toEqual({ files: 'queued,,', patient_documents: 'queued,,' });
  await reflect('failed', 1);
  expect(await standings()).toEqual({ files: 'failed,no room,1', patient_documents: 'failed,no room,1' });
});

it('never marks a file as failed that has already arrived', async () => {
  await clinic.insert('files', { ...scan, upload_status: 'succeeded' });
  await clinic.insert('patient_documents', { id: 'document', file_id: 'scan', upload_status: 'queued' });
  // The two rows are judged separately: the file's `succeeded` outranks the failure, while the
  // document, still queued, takes it.
  await reflect('failed', 3);
  expect(await standings()).toEqual({ files: 'succeeded,,', patient_documents: 'failed,no room,3' });
});

it('does not write unchanged rows, since each write would run live queries and be uploaded', async () => {
  await clinic.insert('files', { ...scan, upload_status: 'failed', upload_error: 'no room', num_retries: 2 });
  // PowerSync queues local changes for upload in `ps_crud`. Once emptied, it no longer holds the
  // insert, only what `reflect` adds.
  await clinic.powersync.execute('DELETE FROM ps_crud');
  await reflect('failed', 2);
  expect(await clinic.powersync.getAll('SELECT data FROM ps_crud')).toEqual([]);
});

it('writes only the last of several statuses within a second', async () => {
  await clinic.insert('files', scan);
  await clinic.powersync.execute('DELETE FROM ps_crud');
  await reflect('processing');
  await reflect('queued', 1);
  await reflect('processing', 1);
  // A paused upload is reflected as queued here, so `queued` with one retry is what waits at the
  // end.
  await reflect('paused', 1);
  expect(await standings()).toMatchObject({ files: 'queued,,' });
  await gateway.flushReflected();
  expect(await standings()).toMatchObject({ files: 'queued,,1' });
  // Four calls, but one change of one row, as there is no document for this file.
  expect(await clinic.powersync.getAll('SELECT data FROM ps_crud')).toHaveLength(1);
});
