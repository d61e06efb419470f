/*
 * Checks what the shared query client does without a network, with a server out of reach and after
 * a refusal. One stub answers both the test's query and the small request that askWhenServerIsBack
 * polls with, so server.isAway switches both at once. A real observer records the statuses while a
 * fake clock moves retries and polls along.
 */
import { onlineManager, QueryObserver } from '@tanstack/react-query';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isOfflineModeForced$ } from '../session/offline';
import { askWhenServerIsBack } from './askWhenServerIsBack';
import { queryClient } from './queryClient';

const server = vi.hoisted(() => ({ isAway: false }));
const ask = vi.hoisted(() => vi.fn());
vi.mock('../api/trpc', () => ({ trpc: { publicAlerts: { list: { query: ask } } } }));

const answer = async () => {
  if (server.isAway) throw new TRPCClientError('Failed to fetch');
  return 'answer';
};

beforeEach(() => {
  vi.useFakeTimers();
  // The reset drops the implementation as well, so it has to be set again.
  ask.mockReset().mockImplementation(answer);
  // Only a mounted client listens for focus and network changes, and so resumes a paused query.
  queryClient.mount();
});
afterEach(() => {
  vi.useRealTimers();
  queryClient.unmount();
  // The tests share one query key, so a cached answer would reach the next test.
  queryClient.clear();
});

const show = (queryFn: () => Promise<unknown>) => {
  const statuses: string[] = [];
  const observer = new QueryObserver(queryClient, { queryKey: ['invites'], queryFn });
  const hide = observer.subscribe(({ status }) => {
    // Notes changes only: retries in between leave the status at 'pending'.
    if (statuses.at(-1) !== status) statuses.push(status);
  });
  return { statuses, hide };
};

it('runs a query that began without a network once there is one', async () => {
  isOfflineModeForced$.set(true);
  expect(onlineManager.isOnline()).toBe(false);
  const { statuses, hide } = show(answer);
  // The query is paused rather than failed, so it never reaches 'error' and needs no retry later.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(statuses).not.toContain('success');
  isOfflineModeForced$.set(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(statuses.at(-1)).toBe('success');
  hide();
});

it('repeats failed queries by itself once the server can be reached again, and not before', async () => {
  const stop = askWhenServerIsBack();
  server.isAway = true;
  const { statuses, hide } = show(answer);
  // The three retries wait 1, 2 and 4 seconds, so the error comes after about 7. The polls that
  // follow get no answer and must not send the query back to its loading state.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(statuses).toEqual(['pending', 'error']);
  server.isAway = false;
  // One pause between polls lasts 5000 ms, so the next poll falls within this step.
  await vi.advanceTimersByTimeAsync(5000);
  expect(statuses.at(-1)).toBe('success');

  ask.mockClear();
  // No failed query is left, so the polling has ended.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).not.toHaveBeenCalled();
  hide();
  stop();
});

it('doesn’t retry a query that the server refused', async () => {
  const stop = askWhenServerIsBack();
  const refusal = { error: { message: 'no', code: -32003, data: { code: 'FORBIDDEN' } } };
  const refuse = vi.fn(async () => {
    throw TRPCClientError.from(refusal as never);
  });
  const { statuses, hide } = show(refuse);
  // No time passes, so a retry could not have run yet: the error shows at once because FORBIDDEN
  // is final.
  await vi.advanceTimersByTimeAsync(0);
  expect(statuses).toEqual(['pending', 'error']);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(refuse).toHaveBeenCalledOnce();
  // A refusal is an answer, so nothing starts to wait for the server.
  expect(ask).not.toHaveBeenCalled();
  hide();
  stop();
});
