/*
 * Drives the download plugin through a fake of the system's downloader, whose tasks sit in a
 * shared map and do nothing by themselves. A test begins a download, waits until its task has
 * listeners, then plays the system by calling them. The outcome is read from the report, the calls
 * for signing and the tasks left in the map. The real signing API stands between the plugin and
 * the mocked call, so its handling of errors is covered, too.
 */
import { TRPCClientError } from '@trpc/client';
import { beforeEach, expect, it, vi } from 'vitest';
import type { BackgroundDownloader, DownloadTask } from '#/device/transfers/Transfers';
import { makeFileRecord } from '../fixtures/makeFileRecord';
import type { FileRecord } from '../vocabulary';
import { createTrpcDownloadsApi } from './createTrpcDownloadsApi';
import { NativeDownloadPlugin } from './NativeDownloadPlugin';

/**
 * The listeners that the plugin has registered on a task. They are missing until then, although
 * the type doesn't say so.
 */
type Heard = {
  progress: Parameters<DownloadTask['progress']>[0];
  done: () => void;
  error: Parameters<DownloadTask['error']>[0];
};

/** The system's downloads, which go on while the application is closed. */
let tasks: Map<string, DownloadTask & { tell: Heard }>;
/**
 * Size of the file at the destination, null if there is none. A finished fake task doesn't change
 * it.
 */
let storedSize: number | null;
const start = vi.fn();
const sign = vi.fn();
const onProgress = vi.fn();

/**
 * Puts a task into the map as if the system knew it already. Called directly by a test, it stands
 * for a download that survived a restart; called through `createDownloadTask`, for a new one.
 */
const makeTask = (id: string) => {
  const tell = {} as Heard;
  const hear = (name: keyof Heard) => (listener: never) => {
    tell[name] = listener;
    return task;
  };
  const task: DownloadTask & { tell: Heard } = {
    id,
    state: '',
    tell,
    begin: () => task,
    progress: hear('progress'),
    done: hear('done'),
    error: hear('error'),
    start,
    stop: async () => void tasks.delete(id),
  };
  tasks.set(id, task);
  return task;
};

const createDownloadTask = vi.fn<BackgroundDownloader['createDownloadTask']>(({ id }) => makeTask(id));

const download = (file: Partial<FileRecord> = {}, signal = new AbortController().signal) =>
  new NativeDownloadPlugin({
    api: createTrpcDownloadsApi({ downloads: { sign: { mutate: sign } } }),
    downloader: {
      createDownloadTask,
      getExistingDownloadTasks: async () => [...tasks.values()],
      completeHandler: (id) => void tasks.delete(id),
    },
    files: { stat: async () => (storedSize === null ? null : { size: storedSize }), path: (key) => `/files/${key}` },
  }).download({ file: makeFileRecord(file), collection: 'patient_document', signal, onProgress });

/**
 * The plugin attaches its listeners only after several awaits, so a test can't call them at once.
 * It attaches all three in one go: once `done` is there, `progress` and `error` can be called,
 * too.
 */
const runningTask = () => vi.waitUntil(() => [...tasks.values()].find(({ tell }) => tell.done));

beforeEach(() => {
  tasks = new Map();
  storedSize = null;
  vi.clearAllMocks();
  // Set anew before each test, since clearing the mocks forgets their calls but not a rejection
  // that an earlier test has set.
  sign.mockResolvedValue({ url: 'https://s3.test/scan?signature' });
});

it('downloads a file to its place', async () => {
  const signal = new AbortController().signal;
  const report = download({ organizationId: null }, signal);
  const { tell } = await runningTask();
  expect(sign).toHaveBeenCalledExactlyOnceWith({ fileId: 'scan' }, { signal });
  expect(createDownloadTask).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      url: 'https://s3.test/scan?signature',
      destination: '/files/patient_document/scan',
    }),
  );
  expect(start).toHaveBeenCalledOnce();
  tell.progress({ bytesDownloaded: 1, bytesTotal: 4 });
  // A total of 0 allows no share to be computed, so null is expected. The closing 1 comes from the
  // plugin, not from the system.
  tell.progress({ bytesDownloaded: 2, bytesTotal: 0 });
  tell.done();
  await expect(report).resolves.toBe('success');
  expect(onProgress.mock.calls).toEqual([[0.25], [null], [1]]);
  expect(tasks.size).toBe(0);
});

it('waits for a download that went on while the application was closed', async () => {
  makeTask('other');
  const surviving = makeTask('scan');
  const report = download();
  await runningTask();
  surviving.tell.done();
  await expect(report).resolves.toBe('success');
  expect([sign, start].flatMap((call) => call.mock.calls)).toEqual([]);
});

it.each([
  [10, 10, true],
  [10, null, true],
  [0, null, false],
  [9, 10, false],
])('with %s of %s bytes on the device, a file counts as downloaded: %s', async (stored, sizeBytes, isThere) => {
  storedSize = stored;
  const report = download({ sizeBytes });
  // A file that is there gets no task, so waiting for one would time out.
  if (!isThere) (await runningTask()).tell.done();
  await expect(report).resolves.toBe('success');
  expect(sign).toHaveBeenCalledTimes(isThere ? 0 : 1);
});

it.each([
  ['write failed: ENOSPC', 'failed', 'device_storage_full'],
  ['timeout', 'retry', 'network'],
])('reports "%s" of the downloader as %s, %s', async (error, outcome, code) => {
  const report = download();
  (await runningTask()).tell.error({ error });
  await expect(report).resolves.toEqual({ outcome, error: { code, message: error } });
  expect(tasks.size).toBe(0);
});

// The last row has no code at all, as when no answer of the server arrived, and counts as a
// network failure.
it.each([
  ['NOT_FOUND', 'retry', 'not_found'],
  ['FORBIDDEN', 'failed', 'denied'],
  ['BAD_REQUEST', 'failed', 'unknown'],
  ['PAYLOAD_TOO_LARGE', 'retry', 'unknown'],
  [undefined, 'retry', 'network'],
])('reports a refusal with %s as %s, %s', async (answer, outcome, code) => {
  sign.mockRejectedValue(TRPCClientError.from({ error: { message: 'no', code: -32000, data: { code: answer } } }));
  await expect(download()).resolves.toEqual({ outcome, error: { code, message: 'no' } });
});

it('rejects for an aborted download only once the system has stopped it', async () => {
  const interrupted = new AbortController();
  const report = download({}, interrupted.signal);
  const { tell } = await runningTask();
  interrupted.abort();
  // The system may still report the end of a download that is being stopped. That must not turn
  // the abort into a success.
  tell.done();
  await expect(report).rejects.toMatchObject({ name: 'AbortError' });
  expect(tasks.size).toBe(0);
});
