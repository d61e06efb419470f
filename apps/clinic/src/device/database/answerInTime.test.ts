/*
 * Checks with fake timers how long `answerInTime` waits: 20 seconds for a checkpoint, 60 for a
 * stream to answer and for each read on it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { answerInTime } from './answerInTime.js';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['/write-checkpoint2.json?client_id=1', 20],
  ['/sync/stream', 60],
])('gives up an answer of %s that never comes, or that the engine no longer wants', async (path, seconds) => {
  // It never settles and ignores its signal, so the test looks at the signal itself.
  const fetch = vi.fn((_address: string, _request: RequestInit) => new Promise<Response>(() => {}));
  const engine = new AbortController();
  for (const signal of [undefined, engine.signal])
    void answerInTime(fetch)(`https://clinic.example${path}`, { signal });
  const areOver = () => fetch.mock.calls.map(([, request]) => request.signal?.aborted);
  // A millisecond before the limit both requests still run. The engine's abort then ends the
  // second alone, and the last millisecond ends the first.
  await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
  expect(areOver()).toEqual([false, false]);
  engine.abort();
  expect(areOver()).toEqual([false, true]);
  await vi.advanceTimersByTimeAsync(1);
  expect(areOver()).toEqual([true, true]);
});

it('ends a stream on which nothing comes for a minute, but no slow one, nor one that the engine is slow to read', async () => {
  let line: ReadableStreamDefaultController<string> | undefined;
  const end = vi.fn();
  const body = new ReadableStream({
    start(controller) {
      line = controller;
    },
    cancel: end,
  });
  const fetch = async () => new Response(body as never);
  const stream = await answerInTime(fetch)('https://clinic.example/sync/stream', {});
  const reader = stream.body?.getReader();
  // The nine waits add up to 450 seconds, but each read starts its own timer and gets its part
  // after 50.
  for (let part = 0; part < 9; part++) {
    const read = reader?.read();
    await vi.advanceTimersByTimeAsync(50_000);
    line?.enqueue(`${part}`);
    expect(await read).toEqual({ done: false, value: `${part}` });
  }
  // No read is pending here, so no timer runs and ten silent minutes do not end the stream.
  await vi.advanceTimersByTimeAsync(600_000);
  expect(end).not.toHaveBeenCalled();
  const read = reader?.read();
  await vi.advanceTimersByTimeAsync(60_000);
  // Cancelling the reader settles the waiting read as done instead of rejecting it.
  expect(await read).toEqual({ done: true, value: undefined });
  expect(end).toHaveBeenCalledOnce();
});
