/*
 * Drives the web update check and the reload against a fake service worker and a fake policy
 * query, and reads the outcome from `updateState$`. Each test sets the worker's CHECK_COMPLETE
 * answer before it checks; the update state, the policy and the answer about the stored build are
 * reset before every test. The list of asked messages is not, so the last test counts from the
 * number it finds.
 */
import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { identity } from '#/device/identity';
import { authenticatedAppReady$ } from '../startup/authenticatedAppReady';
import { applyUpdate } from './applyUpdate';
import { checkForUpdates, isOtaBundleReady, startUpdateChecks } from './checkForUpdates';
import { RECHECK_INTERVAL_MS, updatePolicy$ } from './updatePolicy';
import { updateState$ } from './updateState';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory refers to this function.
 */
const policy = vi.hoisted(() => vi.fn<() => Promise<unknown>>());
vi.mock('../api/trpc', () => ({ trpc: { appUpdates: { policy: { query: policy } } } }));

/** A worker that answers as it is told, or not at all. */
const worker = vi.hoisted(() => {
  const answers: Record<string, object | undefined> = {};
  const asked: string[] = [];
  const container: EventTarget = Object.assign(new EventTarget(), {
    controller: {
      postMessage: ({ type, requestId }: { type: string; requestId?: string }) => {
        asked.push(type);
        // Other message types map to an empty name, for which no answer is kept: they are recorded
        // in `asked` but get no reply.
        const reply = { CHECK_FOR_UPDATES: 'CHECK_COMPLETE', GET_VERSION_STATE: 'VERSION_STATE' }[type] ?? '';
        const data = { type: reply, payload: { requestId, ...answers[reply] } };
        if (answers[reply]) queueMicrotask(() => container.dispatchEvent(new MessageEvent('message', { data })));
      },
    },
    getRegistration: async () => undefined,
  });
  // Done in the hoisted block, before the imports are evaluated, because
  // `canCheckForUpdatesManually` reads `navigator.serviceWorker` as its module loads.
  Object.defineProperty(navigator, 'serviceWorker', { value: container });
  return { answers, asked };
});

const REQUIRED: UpdatePolicy = { level: 'required', missing: ['a'] };
const next = { ok: true, buildId: 'next', capabilities: ['a'] };

beforeEach(() => {
  // Without this, `checkForUpdates` returns before it asks the worker.
  authenticatedAppReady$.set(true);
  updateState$.set({ state: 'idle' });
  updatePolicy$.set(null);
  worker.answers.VERSION_STATE = { buildId: 'next', isOfflineReady: true };
  policy.mockReset().mockResolvedValue(REQUIRED);
});
afterEach(() => void vi.useRealTimers());

it('doesn’t ask for the update policy where the server has no newer build', async () => {
  // The newest build is the one that already runs, so the check ends before it gets to the policy.
  worker.answers.CHECK_COMPLETE = { ok: true, buildId: identity.bundle };
  await checkForUpdates();
  expect(updateState$.peek()).toEqual({ state: 'check_for_updates_done', result: null });
  expect(policy).not.toHaveBeenCalled();
});

it.each([
  ['as urgent as what it brings', REQUIRED, next, 'required'],
  ['optional when it lacks the same', REQUIRED, { ...next, capabilities: [] }, 'optional'],
  ['optional when nothing is missing', { level: 'none', missing: [] }, next, 'optional'],
  ['optional when nobody knows', new Error('The server is away'), next, 'optional'],
])('finds a new build, %s', async (_, answer, build, level) => {
  worker.answers.CHECK_COMPLETE = build;
  if (answer instanceof Error) policy.mockRejectedValue(answer);
  else policy.mockResolvedValue(answer);
  await checkForUpdates();
  expect(updateState$.peek()).toMatchObject({ state: 'done', result: { type: 'web', id: 'next', level } });
});

it('shows an error only for failed checks that the user asked for', async () => {
  // An answer with `ok: false` counts as none. The same failure then ends in two states, depending
  // on `background`.
  worker.answers.CHECK_COMPLETE = { ok: false };
  await checkForUpdates({ background: true });
  expect(updateState$.peek()).toMatchObject({ state: 'check_for_updates_done', incomplete: true });
  await checkForUpdates();
  expect(updateState$.peek().state).toBe('check_for_updates_error');
});

it('keeps a found update when a later check fails', async () => {
  worker.answers.CHECK_COMPLETE = next;
  await checkForUpdates();
  // The known update is read before the state turns to "in progress", so the failed check can put
  // it back, marked as incomplete.
  worker.answers.CHECK_COMPLETE = { ok: false };
  await checkForUpdates();
  expect(updateState$.peek()).toMatchObject({ state: 'done', result: { id: 'next' }, incomplete: true });
});

it('doesn’t reload the page where it couldn’t open again', async () => {
  worker.answers.CHECK_COMPLETE = next;
  // With nothing stored, opening again depends on the server, whose request fails below.
  // `applyUpdate` then throws before it activates anything, and puts the found state back.
  worker.answers.VERSION_STATE = { buildId: null, isOfflineReady: false };
  await checkForUpdates();
  const found = updateState$.peek();
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new TypeError('Failed to fetch')));
  await expect(applyUpdate()).rejects.toThrow('اتصالك بالإنترنت');
  vi.unstubAllGlobals();
  expect(worker.asked).not.toContain('ACTIVATE_LATEST_VERSION');
  expect(updateState$.peek()).toEqual(found);
});

it('looks by itself at the start and every four hours, also where a computer slept meanwhile', async () => {
  vi.useFakeTimers();
  worker.answers.CHECK_COMPLETE = next;
  const checks = () => worker.asked.filter((type) => type === 'CHECK_FOR_UPDATES').length;
  const before = checks();
  startUpdateChecks();
  // One millisecond before the interval ends, neither the ticks of each minute nor the event below
  // may start a second check.
  await vi.advanceTimersByTimeAsync(RECHECK_INTERVAL_MS - 1);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(checks() - before).toBe(1);
  expect(isOtaBundleReady()).toBe(true);

  // No timer ran while the computer slept.
  vi.setSystemTime(Date.now() + RECHECK_INTERVAL_MS);
  // The clock has jumped without firing timers, so the next tick finds a check due. As that one
  // gets no answer, the following check is set for 15 minutes later instead of four hours.
  worker.answers.CHECK_COMPLETE = { ok: false };
  await vi.advanceTimersByTimeAsync(60_000);
  expect(checks() - before).toBe(2);
  // The computer's network came a little later.
  await vi.advanceTimersByTimeAsync(16 * MINUTE_MS);
  // The 16 minutes have room for the one retry after 15; another would be due only after about 30.
  expect(checks() - before).toBe(3);
});
