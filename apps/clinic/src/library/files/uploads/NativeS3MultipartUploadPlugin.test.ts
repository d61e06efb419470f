/*
 * Runs the plugin with its real ledger, byte source and API wrapper on a throwaway device, while
 * the server, the uploader and the clock are fakes. API calls and parts go to one shared `log`, so
 * the tests can check their order as well as their number. `open()` builds a new plugin over the
 * same device, which plays a restart: what carries over is what the ledger and the staged bytes
 * hold. `answerTo` and `callApi` decide when the storage or the server refuses.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CloudUploader } from '#/device/transfers/Transfers';
import { makeFileRecord } from '../fixtures/makeFileRecord';
import { makeNodeDevice, type NodeDevice } from '../fixtures/makeNodeDevice';
import { manifestKey } from '../manifestKey';
import type { FileRecord } from '../vocabulary';
import { createNativePartLedger } from './createNativePartLedger';
import { createNativeUploadSource } from './createNativeUploadSource';
import { createTrpcUploadsApi, type UploadPlan } from './createTrpcUploadsApi';
import { NativeS3MultipartUploadPlugin } from './NativeS3MultipartUploadPlugin';

/**
 * Small enough to trace: the ten bytes 'abcdefghij' become parts 0-4, 4-8 and 8-10.
 */
const PART_SIZE = 4;

let device: NodeDevice;
/** Calls of the API and parts that were sent, in order. */
let log: string[];
/** The storage's status for a part; undefined when the connection is lost. */
let answerTo: (url: string) => number | undefined;
let callApi: (name: string) => unknown;
let now: number;
const onProgress = vi.fn();

beforeEach(() => {
  device = makeNodeDevice();
  log = [];
  answerTo = () => 200;
  callApi = () => {};
  now = 1_000_000;
});
afterEach(() => device.remove());

const stage = async (text: string) => {
  const { attachments } = device.openUserFiles('user');
  // The plugin's byte source looks under this same key, so a file with another id or collection
  // would have no bytes.
  const writer = (await attachments.writable(manifestKey('patient_document', 'scan'))).getWriter();
  await writer.write(new TextEncoder().encode(text));
  await writer.close();
};

/**
 * Sends parts one after another and stops at the first that isn't answered with 200. That part is
 * logged too, but `onPartSent` is not called for it, so the ledger doesn't count it as arrived.
 */
const uploader: CloudUploader = {
  startUpload: async (_id, _path, parts, { onProgress, onPartSent }) => {
    onProgress(0);
    for (const part of parts) {
      const status = answerTo(part.url);
      log.push(`${part.url} ${part.start}-${part.end}`);
      if (status !== 200) return { success: false, status };
      onPartSent(part);
    }
    return { success: true };
  },
  cancelUpload: async () => {},
};

/**
 * Has the shape of a tRPC error response, so that the code reaches the plugin as one from the
 * server.
 */
const refuse = (code: string) => {
  throw TRPCClientError.from({ error: { message: code, code: -32000, data: { code } } });
};

/** A start of the application, which knows only what the device has kept. */
const open = (given: { uploader?: CloudUploader } = {}) => {
  // Counts from 1 again in each `open()`, so two starts at the same `now` would give out the same
  // upload id.
  let plans = 0;
  const call = (name: string) => ({
    mutate: async (fields: { uploadId?: string }) => {
      log.push([name, fields.uploadId].filter(Boolean).join(' '));
      callApi(name);
    },
  });
  const init = {
    mutate: async ({ sizeBytes }: { sizeBytes: number }): Promise<UploadPlan> => {
      log.push('init');
      callApi('init');
      const uploadId = `${now}.${++plans}`;
      const count = Math.ceil(sizeBytes / PART_SIZE);
      const parts = Array.from({ length: count }, (_, index) => ({ url: `${uploadId}/${index + 1}` }));
      return { mode: 'multipart', uploadId, key: 'key', partSize: PART_SIZE, parts };
    },
  };
  const files = device.openUserFiles('user');
  const plugin = new NativeS3MultipartUploadPlugin({
    api: createTrpcUploadsApi({ uploads: { init, complete: call('complete'), abort: call('abort') } }),
    source: createNativeUploadSource(files.attachments),
    ledger: createNativePartLedger(files.parts),
    now: () => now,
    uploader,
    ...given,
  });
  return (file: Partial<FileRecord> = {}, signal = new AbortController().signal) =>
    plugin.upload({ file: makeFileRecord(file), collection: 'patient_document', signal, onProgress });
};

const wait = (minutes: number) => {
  now += minutes * MINUTE_MS;
};

/** Two of three parts arrive, then the connection is lost. */
const breakOff = async () => {
  await stage('abcdefghij');
  answerTo = (url) => (url.endsWith('/3') ? undefined : 200);
  const report = await open()();
  expect(report).toMatchObject({ outcome: 'retry', error: { code: 'network' } });
  answerTo = () => 200;
  log = [];
  onProgress.mockClear();
};

it('resumes an interrupted upload with the missing parts, also after a restart', async () => {
  await breakOff();
  await expect(open()()).resolves.toBe('success');
  expect(log).toEqual(['1000000.1/3 8-10', 'complete 1000000.1']);
  // Two of ten bytes are missing, so the uploader's 0 is reported as 1 - 2 / 10 = 0.8; the final 1
  // comes from the plugin after completion.
  expect(onProgress.mock.calls).toEqual([[0.8], [1]]);
  expect(await device.openUserFiles('user').parts.get('scan')).toBeUndefined();
});

// Each change breaks one condition for resuming: the entry ends after exactly 55 minutes, 11 bytes
// aren't the 10 that were noted, or the content type differs.
it.each<[string, () => Promise<void> | void, Partial<FileRecord>]>([
  ['its presigned URLs have expired', () => wait(55), {}],
  ['other bytes were staged', () => stage('abcdefghijk'), {}],
  ['its type has changed', () => {}, { mimeType: 'image/png' }],
])('starts the upload over when %s', async (_why, change, file) => {
  await breakOff();
  await change();
  await expect(open()(file)).resolves.toBe('success');
  expect(log.slice(0, 2)).toEqual(['abort 1000000.1', 'init']);
  // Abort, init, three parts and complete: no part of the old upload is reused.
  expect(log).toHaveLength(6);
});

it.each(['a part', 'the end'])('starts over at once when the server refuses %s of a forgotten upload', async (what) => {
  await breakOff();
  // Turns false with the new `init`, so only the old upload is refused.
  const isForgotten = () => !log.includes('init');
  if (what === 'a part') answerTo = () => (isForgotten() ? 404 : 200);
  else callApi = (name) => name === 'complete' && isForgotten() && refuse('NOT_FOUND');
  // Gives the new upload an id of its own, 1000001.1.
  now += 1;
  await expect(open()()).resolves.toBe('success');
  // What precedes the abort differs: part 3 alone, or part 3 and the refused `complete`.
  expect(log.slice(log.indexOf('abort 1000000.1'))).toEqual([
    'abort 1000000.1',
    'init',
    '1000001.1/1 0-4',
    '1000001.1/2 4-8',
    '1000001.1/3 8-10',
    'complete 1000001.1',
  ]);
});

it('rejects for an aborted upload, and keeps the parts that have arrived', async () => {
  await stage('abcdefghij');
  const interrupted = new AbortController();
  let stop = () => {};
  const slow: CloudUploader = {
    startUpload: async (_id, _path, [first], { onPartSent }) => {
      if (first) onPartSent(first);
      // Aborts only after the pending promise below has set `stop`; the plugin then cancels, and
      // waits for `startUpload` to settle before it rejects.
      queueMicrotask(() => interrupted.abort());
      return new Promise((resolve) => {
        stop = () => resolve({ success: false });
      });
    },
    cancelUpload: async () => stop(),
  };
  await expect(open({ uploader: slow })({}, interrupted.signal)).rejects.toMatchObject({ name: 'AbortError' });
  log = [];
  await expect(open()()).resolves.toBe('success');
  // Part 1 was noted before the rejection, so it isn't sent again.
  expect(log).toEqual(['1000000.1/2 4-8', '1000000.1/3 8-10', 'complete 1000000.1']);
});

it.each([
  ['NOT_FOUND', 'retry', 'not_found'],
  ['UNAUTHORIZED', 'failed', 'denied'],
  ['FORBIDDEN', 'failed', 'denied'],
  ['PAYLOAD_TOO_LARGE', 'failed', 'too_large'],
  ['CONFLICT', 'failed', 'unknown'],
  ['INTERNAL_SERVER_ERROR', 'retry', 'network'],
  ['SERVICE_UNAVAILABLE', 'retry', 'network'],
])('reports a plan refused with %s as %s, %s', async (answer, outcome, code) => {
  await stage('abc');
  // With no ledger entry the plan is the first call, so the refusal is met there.
  callApi = () => refuse(answer);
  await expect(open()()).resolves.toEqual({ outcome, error: { code, message: answer } });
});

it('reports a server that does not answer as the network', async () => {
  await stage('abc');
  callApi = () => {
    // Wraps a failed fetch, which carries no code of a server.
    throw TRPCClientError.from(new TypeError('Failed to fetch'));
  };
  await expect(open()()).resolves.toMatchObject({ outcome: 'retry', error: { code: 'network' } });
});

it('sends nothing of a file without bytes', async () => {
  const upload = open();
  const report = (message: string) => ({ outcome: 'failed', error: { code: 'no_bytes', message } });
  // A missing file has no path; an empty one has a path but size 0. Both end before the first API
  // call.
  await expect(upload()).resolves.toEqual(report('no local path for the file'));
  await stage('');
  await expect(upload()).resolves.toEqual(report('unusable size: 0'));
  expect(log).toEqual([]);
});

it("names no clinic for a person's own file, and sends a small file in one request", async () => {
  await stage('abc');
  // A single plan goes out as one part over all bytes, without a ledger entry or a closing call.
  const init = vi.fn(async () => ({ mode: 'single' as const, url: 'whole' }));
  const files = device.openUserFiles('user');
  const other = { mutate: vi.fn() };
  const plugin = new NativeS3MultipartUploadPlugin({
    api: createTrpcUploadsApi({ uploads: { init: { mutate: init }, complete: other, abort: other } }),
    source: createNativeUploadSource(files.attachments),
    ledger: createNativePartLedger(files.parts),
    uploader,
  });
  const file = makeFileRecord({ organizationId: null, mimeType: null });
  const { signal } = new AbortController();
  await expect(plugin.upload({ file, collection: '', signal, onProgress })).resolves.toBe('success');
  // A missing type falls back to the general one, and the plugin hands `init` no signal.
  expect(init.mock.calls).toEqual([
    [{ fileId: 'scan', sizeBytes: 3, contentType: 'application/octet-stream' }, { signal: undefined }],
  ]);
  expect(log).toEqual(['whole 0-3']);
  expect(other.mutate).not.toHaveBeenCalled();
});
