/*
 * Checks, against a stubbed `fetch`, how long a request may stay unanswered and which headers it
 * bears. Since the stub never settles in the timing cases, only the time limit can end a request,
 * and fake timers stop one second before that limit and one second after it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createApiClient } from './createApiClient';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const upload = (bytes: number) => createApiClient('access').sync.upload.mutate(new Uint8Array(bytes) as never);

// An upload gets a base time plus its bytes divided by 4 per ms: 60,000 bytes give 20 s + 15 s,
// and 2,000,000, being above the piece size, give 90 s + 500 s.
it.each([
  ['a small change', () => upload(100), 20],
  ['a day’s work, on a slow line', () => upload(60_000), 35],
  ['an import, on a slow line', () => upload(2_000_000), 590],
  ['the question for a way to the stream', () => createApiClient('access').powersync.credentials.mutate(), 20],
  ['what a restored server has to look up', () => createApiClient('access').sync.copiedAt.query(), 90],
])('gives up %s only when the answer can no longer come', async (_, send, seconds) => {
  vi.useFakeTimers();
  const fetch = vi.fn((_url: string, _init: RequestInit) => new Promise(() => {}));
  vi.stubGlobal('fetch', fetch);
  const outcome = vi.fn();
  send().catch(outcome);
  await vi.advanceTimersByTimeAsync((seconds - 1) * 1000);
  expect(fetch.mock.calls[0]?.[1].headers).toMatchObject({ Authorization: 'Bearer access' });
  expect(outcome).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2000);
  expect(outcome).toHaveBeenCalledOnce();
});

it('tells that an upload is packed, also of each piece behind a proxy that refuses the whole', async () => {
  const fetch = vi.fn(async (_url: string, _init: RequestInit) => new Response('<html>', { status: 413 }));
  vi.stubGlobal('fetch', fetch);
  await expect(upload(2_000_000)).rejects.toThrow();
  const headers = fetch.mock.calls.map(([, init]) => init.headers);
  // The exact number depends on the cases before, as the module keeps one piece sender.
  expect(headers.length).toBeGreaterThan(1);
  for (const sent of headers)
    expect(sent).toMatchObject({ 'content-encoding': 'gzip', Authorization: 'Bearer access' });
});
