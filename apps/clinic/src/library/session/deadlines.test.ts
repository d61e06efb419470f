/*
 * Runs createTimeoutFetch against stub fetches under fake timers, so 15 seconds pass without real
 * waiting. Where a rejection is due, the expectation is attached before the clock moves or the
 * caller aborts, because a promise that rejects while nobody listens is reported as unhandled.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createTimeoutFetch, RequestTimeoutError } from './deadlines';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const obedient = vi.fn<typeof fetch>(
  (_input, init) =>
    new Promise((_, reject) => {
      init?.signal?.addEventListener('abort', () => reject(new DOMException('aborted', 'AbortError')));
    }),
);
/**
 * Settles on no signal at all, so only the deadline around the call can end such a request.
 */
const deaf: typeof fetch = () => new Promise(() => {});

it.each([
  ['a fetch that can be aborted', obedient],
  ['one that ignores the signal', deaf],
])('gives %s up in time, without the secrets of its address', async (_, fetch) => {
  const request = createTimeoutFetch(fetch, 15_000)('https://auth.example/verify?token=secret');
  const outcome = expect(request).rejects.toThrow(new RequestTimeoutError('https://auth.example/verify', 15_000));
  await vi.advanceTimersByTimeAsync(15_000);
  await outcome;
});

it("leaves the caller's own cancellation as it is", async () => {
  const controller = new AbortController();
  const request = createTimeoutFetch(obedient, 15_000)('https://api.example', { signal: controller.signal });
  const outcome = expect(request).rejects.toThrow('aborted');
  controller.abort();
  await outcome;
});

it('also aborts an answer whose body never ends', async () => {
  const answering = vi.fn<typeof fetch>(async () => new Response());
  await createTimeoutFetch(answering, 15_000)('https://api.example');
  // The request has already settled here, yet its timer still runs: at 15,000 ms it aborts the
  // signal that the fetch was given.
  const signal = answering.mock.calls[0]?.[1]?.signal;
  expect(signal?.aborted).toBe(false);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(signal?.aborted).toBe(true);
});
