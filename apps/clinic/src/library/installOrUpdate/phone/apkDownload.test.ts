/*
 * Runs the APK download against the fake phone from `fakeUpdates`, whose files, served bytes,
 * failures and free space the tests set. Timers are faked, so the retry pauses cost no real time
 * but still show in `Date.now()`. The expectations rest on the offsets in `phone.requests`, the
 * names left in the folder and the persisted `apkDownloadState$`. The phone and that state are
 * shared by the tests, so both are reset before each one.
 */
import { createHash } from 'node:crypto';
import { beforeEach, expect, it, vi } from 'vitest';
import { identity } from '#/device/identity';
import { apkDownloadState$, downloadApk, sweepApkCache } from './apkDownload';
import { phone } from './fixtures/fakeUpdates';

vi.mock('#/device/updates', () => import('./fixtures/fakeUpdates'));

const FILE = 'quorvelane-v2.0-arm64-v8a.apk';
const PART = `${FILE}.part`;
/**
 * Neighbouring bytes differ, so a part that was continued at a wrong offset fails the comparison
 * and the digest.
 */
const content = Uint8Array.from({ length: 1000 }, (_, index) => index % 251);
/**
 * The digest is in upper case, so a download passes only if the comparison ignores case.
 */
const request = {
  versionCode: 20,
  version: '2.0',
  abi: 'arm64-v8a',
  downloadUrl: 'https://files.test/2.apk',
  sha256: createHash('sha256').update(content).digest('hex').toUpperCase(),
  sizeBytes: content.length,
};

const names = () => [...(phone.files?.keys() ?? [])].sort();

/** Lets all pauses pass; returns the outcome and the seconds that it took. */
const download = async (changes: Partial<typeof request> = {}) => {
  const start = Date.now();
  // The rejection is caught before the timers run; otherwise it would count as unhandled while
  // they advance.
  const outcome = downloadApk({ ...request, ...changes }).catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  return [await outcome, Math.floor((Date.now() - start) / 1000)];
};

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(phone, { files: null, served: content, failures: [], requests: [], freeSpace: 1e9 });
  apkDownloadState$.set(null);
});

it('fetches a package once, and goes on where it was cut off, also after a restart', async () => {
  phone.failures = [{ after: 300, message: 'HTTP 404' }];
  expect(await download()).toEqual(['HTTP 404', 0]);
  expect(apkDownloadState$.peek()).toMatchObject({ version: '2.0', verified: false });
  // `after` is a position in the whole file: the second attempt starts at byte 300 and breaks at
  // 700, and the third goes on there after the first pause of 2 seconds.
  phone.failures = [{ after: 700, message: 'Connection reset' }];
  expect(await download()).toEqual([FILE, 2]);
  expect(phone.requests).toEqual([0, 300, 700]);
  expect(phone.files?.get(FILE)).toEqual(content);
  expect(await download()).toEqual([FILE, 0]);
  expect(phone.requests).toHaveLength(3);
  expect(names()).toEqual([FILE]);
});

// The pauses of 2, 5, 15 and 30 seconds add up to 52, with five attempts around them. A 403 ends
// after one attempt, without a pause.
it.each([
  ['no connection', 'Unable to resolve host', 52, 5],
  ['an interrupted download', undefined, 52, 5],
  ['a server in trouble', 'Unable to download: HTTP 503', 52, 5],
  ['too many requests', 'HTTP 429', 52, 5],
  ['a refusal', 'HTTP 403', 0, 1],
])('gives up after %s as patiently as it is worth', async (_, message, seconds, attempts) => {
  phone.failures = Array.from({ length: 9 }, () => ({ after: 10, message }));
  expect(await download()).toEqual([message ?? 'APK download was interrupted', seconds]);
  expect(phone.requests).toHaveLength(attempts);
  // The part stays, so that a later call can go on from it.
  expect(names()).toEqual([PART]);
});

// The first file has 999 bytes and fails on its size. The second has the right size, so only the
// digest tells it apart.
it.each([
  ['shorter', content.subarray(1), 'APK size mismatch: expected 1000, got 999'],
  ['other', content.toReversed(), 'APK sha256 mismatch: expected '],
])('keeps nothing of a file that is %s than announced', async (_, served, fault) => {
  phone.served = served;
  const [outcome] = await download();
  expect(outcome).toContain(fault);
  expect(names()).toEqual([]);
  expect(apkDownloadState$.peek()).toBeNull();
});

it('starts from nothing where another release left its part, or the part is too long', async () => {
  // The remembered state is null, so the 10 bytes can't be matched to this release and are
  // dropped.
  phone.files = new Map([[PART, content.subarray(0, 10)]]);
  await download();
  // Now the release is known, but 1001 bytes are more than the announced 1000.
  apkDownloadState$.set({ ...request, verified: false });
  phone.files = new Map([[PART, new Uint8Array(1001)]]);
  await download();
  expect(phone.requests).toEqual([0, 0]);
});

it('asks for space before the first byte, and only for what is missing', async () => {
  const megabytes = { sizeBytes: 10 * 1024 ** 2 };
  // 10 MB times 1.2 is 12 MB; the free 11.5 MB appear rounded down in the message.
  phone.freeSpace = 11.5 * 1024 ** 2;
  const message = 'Insufficient disk space for the APK update: need ~12 MB, have 11 MB';
  expect(await download(megabytes)).toEqual([message, 0]);
  expect(phone.requests).toEqual([]);
  // A complete part lacks 0 bytes, so even a full disk passes.
  phone.freeSpace = 0;
  phone.files = new Map([[PART, content]]);
  apkDownloadState$.set({ ...request, verified: false });
  expect(await download()).toEqual([FILE, 0]);
});

it('serves all who ask for the same release with one download', async () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const both = Promise.all([downloadApk(request, first), downloadApk(request, second)]);
  await vi.runAllTimersAsync();
  expect(await both).toEqual([FILE, FILE]);
  expect(phone.requests).toEqual([0]);
  for (const listener of [first, second]) expect(listener).toHaveBeenLastCalledWith(1);
});

it('sweeps all but the release that is still to be installed', async () => {
  await sweepApkCache();
  const files = () => new Map([FILE, PART, 'quorvelane-v1.0-universal.apk'].map((name) => [name, content]));
  phone.files = files();
  apkDownloadState$.set({ ...request, verified: true });
  // Build 19 is older than the remembered version code 20, so both names of that release survive.
  // From build 20 on it counts as installed, and its files and state go too.
  identity.build = '19';
  await sweepApkCache();
  expect(names()).toEqual([FILE, PART]);
  identity.build = '20';
  await sweepApkCache();
  expect(names()).toEqual([]);
  expect(apkDownloadState$.peek()).toBeNull();
});
