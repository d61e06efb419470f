/*
 * Checks that two simultaneous calls share one answer and lead to at most one request to the user,
 * for three states of the permission.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { OngoingNotifications } from '#/device/transfers/Transfers';

// The answer is kept in a variable of the module, so each case needs a fresh copy. That is also
// why the function is imported inside the test and not at the top.
beforeEach(() => vi.resetModules());

it.each([
  ['granted before', { granted: true, canAskAgain: true }, true, 0],
  ['to be asked for', { granted: false, canAskAgain: true }, true, 1],
  ['refused for good', { granted: false, canAskAgain: false }, false, 0],
])('asks the user at most once, for a permission that is %s', async (_state, state, isGranted, requests) => {
  const { ensureNotificationPermission } = await import('./ensureNotificationPermission');
  const requestPermission = vi.fn(async () => ({ granted: true }));
  const notifications = { isSupported: true, readPermission: async () => state, requestPermission };
  const ask = () => ensureNotificationPermission(notifications as unknown as OngoingNotifications);
  expect(await Promise.all([ask(), ask()])).toEqual([isGranted, isGranted]);
  expect(requestPermission).toHaveBeenCalledTimes(requests);
});
