/*
 * Plays the engine and the system's notifications with plain variables: the tests change
 * `transfers`, `pausedKinds` or `areActionsEnabled`, call `announce`, and let fake time pass until
 * the bridge has drawn. `posts` has the order of the calls, `shown` the notification that is left.
 * `change` takes one such step, including the second by which two renders must be apart.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { NotificationContent, OngoingNotifications } from '#/device/transfers/Transfers';
import { makeTransfer } from '../fixtures/makeTransfer';
import type { ListedTransfer, TransferKind } from '../vocabulary';
import { createDownloadNotificationBridge } from './createDownloadNotificationBridge';

let transfers: ListedTransfer[];
let pausedKinds: TransferKind[];
let areActionsEnabled: boolean;
/** The system's notification, which outlives the process that posted it. */
let shown: NotificationContent | null;
let posts: string[];
let announce: () => void;

const notifications: OngoingNotifications = {
  isSupported: true,
  drawSoon: (draw, delayMs) => {
    const timer = setTimeout(draw, delayMs);
    return () => clearTimeout(timer);
  },
  start: async (content) => {
    posts.push('start');
    shown = content;
    return { ok: true };
  },
  update: async (_id, content) => {
    posts.push('update');
    // What the system answers once the notification is gone, which makes the bridge post it anew.
    if (!shown) return { ok: false, reason: 'not_found' };
    shown = content;
    return { ok: true };
  },
  stop: async () => {
    posts.push('stop');
    shown = null;
  },
  isActive: async () => shown !== null,
  createChannel: async () => {},
  readPermission: async () => ({ granted: true, canAskAgain: true }),
  requestPermission: async () => ({ granted: true }),
};

const open = (given: Partial<OngoingNotifications> = {}) =>
  createDownloadNotificationBridge(
    {
      listTransfers: async () => transfers,
      pausedKinds: async () => pausedKinds,
      watch: (listener) => {
        // Holds one listener only, so a second bridge takes the place of the first.
        announce = listener;
        return () => {
          announce = () => {};
        };
      },
    },
    { ...notifications, ...given },
    () => areActionsEnabled,
  );

const change = async (now: ListedTransfer[]) => {
  transfers = now;
  announce();
  await vi.advanceTimersByTimeAsync(1000);
};

beforeEach(() => {
  vi.useFakeTimers();
  transfers = [];
  pausedKinds = [];
  areActionsEnabled = false;
  shown = null;
  posts = [];
  announce = () => {};
});
afterEach(() => {
  vi.useRealTimers();
});

it('shows a notification during downloads, and updates it once a second at most', async () => {
  await open().start();
  await vi.advanceTimersByTimeAsync(1000);
  expect(posts).toEqual([]);

  await change([makeTransfer()]);
  expect(shown).toEqual({
    v: 1,
    kind: 'progress',
    title: 'تنزيل الملفات',
    text: 'جارٍ تنزيل ملف واحد',
    value: 0,
    max: 100,
    indeterminate: true,
  });
  // All three are announced before a timer can run, so one render is scheduled, and it reads the
  // last progress, 0.42.
  for (const progress of [0.1, 0.2, 0.42]) {
    transfers = [makeTransfer({ status: 'processing', progress })];
    announce();
  }
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toMatchObject({ value: 42, indeterminate: false, shortCriticalText: '42٪' });
  await change([]);
  expect(posts).toEqual(['start', 'update', 'stop']);
});

it('has a button that pauses or resumes downloads, where that is enabled', async () => {
  await open().start();
  await change([makeTransfer()]);
  expect(shown?.actions).toBeUndefined();
  areActionsEnabled = true;
  // The bridge doesn't watch this setting; the announcement makes it draw again and read it.
  await change(transfers);
  expect(shown?.actions).toEqual([{ title: 'إيقاف مؤقت', deepLinkUrl: 'quorvelane://transfers-pause' }]);
  pausedKinds = ['upload', 'download'];
  await change(transfers);
  expect(shown?.actions).toEqual([{ title: 'استئناف', deepLinkUrl: 'quorvelane://transfers-resume' }]);
});

it('removes the notification of a process that died, and posts one again that the system has dropped', async () => {
  transfers = [makeTransfer()];
  const died = open();
  await died.start();
  await vi.advanceTimersByTimeAsync(0);
  // Forgets the `start` of the first bridge, which is never stopped, so that `shown` stays.
  posts = [];
  transfers = [];
  // Finds the notification active and takes it for its own, so a render without downloads removes
  // it.
  await open().start();
  await vi.advanceTimersByTimeAsync(0);
  expect([posts, shown]).toEqual([['stop'], null]);

  await change([makeTransfer()]);
  shown = null;
  // The update gets `not_found`, and the same render starts the notification again.
  await change(transfers);
  expect(shown).not.toBeNull();
});

it('leaves no notification behind when it is stopped while it posts one', async () => {
  let finish = () => {};
  const slow = open({
    start: (content, options) =>
      new Promise((resolve) => {
        finish = () => resolve(notifications.start(content, options));
      }),
  });
  transfers = [makeTransfer()];
  await slow.start();
  await vi.advanceTimersByTimeAsync(0);
  const stopped = slow.stop();
  // Has to come before the wait: `stop` takes its turn after the render, which hangs until this
  // post ends.
  finish();
  await stopped;
  expect([posts, shown]).toEqual([['start', 'stop'], null]);
});
