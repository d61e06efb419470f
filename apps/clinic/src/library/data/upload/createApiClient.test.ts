import { afterEach, expect, it, vi } from 'vitest';
import { createApiClient } from './createApiClient';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  ['a small change', 100, 95],
  ['an import, on a slow line', 2_000_000, 595],
])('gives up %s only when it can no longer arrive', async (_, bytes, seconds) => {
  vi.useFakeTimers();
  const fetch = vi.fn((_url: string, _init: RequestInit) => new Promise(() => {}));
  vi.stubGlobal('fetch', fetch);
  const sending = createApiClient('access').sync.upload.mutate(new Uint8Array(bytes) as never);
  const outcome = vi.fn();
  sending.catch(outcome);
  await vi.advanceTimersByTimeAsync((seconds - 10) * 1000);
  expect(fetch.mock.calls[0]?.[1].headers).toMatchObject({
    'content-encoding': 'gzip',
    Authorization: 'Bearer access',
  });
  expect(outcome).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(outcome).toHaveBeenCalledOnce();
});
