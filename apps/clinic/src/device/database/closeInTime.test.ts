/*
 * Checks with fake timers that the `close` which `closeInTime` puts in place of the database's own
 * settles, and ends both workers, even if the original never does.
 */
import type { DBAdapter } from '@powersync/common';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { closeInTime } from './closeInTime';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each([
  ['at once where nothing is in its way', () => Promise.resolve(), 0],
  ['when it waits for the lock of another tab for ever', () => new Promise<void>(() => {}), 2000],
])('closes, and ends the workers, %s', async (_, close, ms) => {
  const terminate = vi.fn();
  const database = { close } as DBAdapter;
  closeInTime(database, [{ terminate }, { terminate }]);
  const closed = vi.fn();
  void Promise.resolve(database.close()).then(closed);
  // With 0 only waiting promises run; 2000 just reaches the time limit.
  await vi.advanceTimersByTimeAsync(ms);
  expect(closed).toHaveBeenCalledOnce();
  expect(terminate).toHaveBeenCalledTimes(2);
});
