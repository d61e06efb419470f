/*
 * Checks on a fake clock which copy of a picture wins, when the server is asked and what becomes
 * of the download. Each case gives the time that the local and the remote read take; `run` plays
 * it and reports the outcome. The delay before asking the server is the real default of 1500 ms,
 * so the expected times depend on it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { resolveDisplaySource } from './resolveDisplaySource';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** How long a read takes, and whether it fails. */
type Read = { ms: number; fails?: true };
type Case = { local: Read; remote: Read | null; abortAt?: number };
/**
 * `askedAt` is in milliseconds from the start, and null if the server was never asked.
 */
type Outcome = { shown: string; askedAt: number | null; download: 'none' | 'running' | 'ended' | 'stopped' };

const answer = ({ ms, fails }: Read, name: string, signal?: AbortSignal) =>
  new Promise<string>((resolve, reject) => {
    // A signal that was aborted earlier sends no more events, so it must be checked first.
    signal?.throwIfAborted();
    const timer = setTimeout(() => (fails ? reject(new Error(`${name} failed`)) : resolve(name)), ms);
    signal?.addEventListener('abort', () => {
      clearTimeout(timer);
      reject(new Error('stopped'));
    });
  });

const run = async ({ local, remote, abortAt }: Case): Promise<Outcome> => {
  const caller = new AbortController();
  // The fake timers replace `Date` as well, which makes `askedAt` exact.
  const begunAt = Date.now();
  let askedAt: Outcome['askedAt'] = null;
  let download: Outcome['download'] = 'none';
  const readRemote = async (signal: AbortSignal) => {
    askedAt = Date.now() - begunAt;
    download = 'running';
    try {
      return await answer(remote as Read, 'remote', signal);
    } finally {
      // Runs before `resolveDisplaySource` aborts its signal on the way out, so a download that
      // finished by itself counts as ended.
      download = signal.aborted ? 'stopped' : 'ended';
    }
  };
  if (abortAt !== undefined) setTimeout(() => caller.abort(), abortAt);
  const shown = resolveDisplaySource({
    readLocal: () => answer(local, 'local'),
    readRemote: remote && readRemote,
    signal: caller.signal,
  }).then(
    ({ uri, isRemote }) => {
      expect(isRemote).toBe(uri === 'remote');
      return uri;
    },
    (error) => error.message,
  );
  // Well past the slowest read of 3000 ms, so that a stopped download has settled, too, before the
  // outcome is read.
  await vi.advanceTimersByTimeAsync(10_000);
  return { shown: await shown, askedAt, download };
};

const none = { ms: 5, fails: true } as const;

// In the case of the slower download, the server is asked at 1500 and would answer at 2400, but
// the local copy comes at 1800 and stops it.
it.each<[string, Case, Outcome]>([
  [
    'a copy on the device costs no network',
    { local: { ms: 1400 }, remote: { ms: 10 } },
    { shown: 'local', askedAt: null, download: 'none' },
  ],
  [
    'without a copy the server is asked at once',
    { local: none, remote: { ms: 300 } },
    { shown: 'remote', askedAt: 5, download: 'ended' },
  ],
  [
    'a slow copy ends a slower download',
    { local: { ms: 1800 }, remote: { ms: 900 } },
    { shown: 'local', askedAt: 1500, download: 'stopped' },
  ],
  [
    'a slower copy comes too late',
    { local: { ms: 3000 }, remote: { ms: 900 } },
    { shown: 'remote', askedAt: 1500, download: 'ended' },
  ],
  [
    'a failed download leaves the slow copy',
    { local: { ms: 3000 }, remote: { ms: 10, fails: true } },
    { shown: 'local', askedAt: 1500, download: 'ended' },
  ],
  [
    'of two failures the server says why',
    { local: none, remote: { ms: 10, fails: true } },
    { shown: 'remote failed', askedAt: 5, download: 'ended' },
  ],
  [
    'without a copy and a server there is nothing to show',
    { local: none, remote: null },
    { shown: 'local failed', askedAt: null, download: 'none' },
  ],
  [
    'a caller who gives up early gets only the slow copy',
    { local: { ms: 1800 }, remote: { ms: 10 }, abortAt: 100 },
    { shown: 'local', askedAt: 1500, download: 'stopped' },
  ],
  [
    'a caller who gives up during the download stops it',
    { local: none, remote: { ms: 900 }, abortAt: 100 },
    { shown: 'stopped', askedAt: 5, download: 'stopped' },
  ],
])('%s', async (_name, given, expected) => {
  expect(await run(given)).toEqual(expected);
});
