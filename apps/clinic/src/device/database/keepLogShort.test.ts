/*
 * Drives `keepLogShort` with fake timers and a database whose log always seems 5000 pages long, so
 * each round makes both of its writes. A write stays in `waiting` until the test resolves it, as
 * behind a busy writer.
 */
import type { DBAdapter, DBAdapterListener } from '@powersync/common';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keepLogShort } from './keepLogShort';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('has one write at most wait for a busy writer, none during a download, and shortens the log once that is free', async () => {
  let tell = () => {};
  const waiting: (() => void)[] = [];
  let isDownloading = false;
  const database = {
    getAll: async () => [{ pages: 5000 }],
    writeLock: () => new Promise<void>((resolve) => waiting.push(resolve)),
    registerListener: ({ tablesUpdated }: DBAdapterListener) => {
      tell = () => tablesUpdated?.({ tables: [] } as never);
      return () => {};
    },
  } as unknown as DBAdapter;
  const shortenLog = keepLogShort(database, () => isDownloading);
  for (let change = 0; change < 5; change++) {
    tell();
    await vi.advanceTimersByTimeAsync(4000);
  }
  // The timer fired repeatedly in these 20 seconds, but a round was still under way.
  expect(waiting).toHaveLength(1);
  waiting[0]?.();
  await vi.advanceTimersByTimeAsync(4000);
  expect(waiting).toHaveLength(2);

  // Ends the first round, so only the download holds back the next.
  waiting[1]?.();
  isDownloading = true;
  tell();
  await vi.advanceTimersByTimeAsync(4000);
  expect(waiting).toHaveLength(2);
  isDownloading = false;
  await vi.advanceTimersByTimeAsync(4000);
  expect(waiting).toHaveLength(3);

  waiting[2]?.();
  await vi.advanceTimersByTimeAsync(4000);
  waiting[3]?.();
  await vi.advanceTimersByTimeAsync(4000);
  // Starts a round without the usual quiet time of 1.5 seconds.
  shortenLog();
  await vi.advanceTimersByTimeAsync(0);
  expect(waiting).toHaveLength(5);
});
