import { HOUR_MS } from '@quorvelane/domain/durations';
import { expect, it, vi } from 'vitest';
import { answerInTime } from './answerInTime.js';

it('gives up a checkpoint that never comes, but not the stream', async () => {
  vi.useFakeTimers();
  const fetch = vi.fn((_address: string, _request: RequestInit) => new Promise<Response>(() => {}));
  const stream = new AbortController();
  for (const path of ['/write-checkpoint2.json?client_id=1', '/sync/stream']) {
    void answerInTime(fetch)(`https://clinic.example${path}`, { signal: stream.signal });
  }
  const areOver = () => fetch.mock.calls.map(([, request]) => request.signal?.aborted);
  await vi.advanceTimersByTimeAsync(19_000);
  expect(areOver()).toEqual([false, false]);
  await vi.advanceTimersByTimeAsync(HOUR_MS);
  expect(areOver()).toEqual([true, false]);
  vi.useRealTimers();
});
