/*
 * Plays a notification press against a fake data system under fake timers. A system that appears
 * after 7000 ms still gets the pause; without one, the action is dropped with a warning at 8000
 * ms.
 */
import { observable } from '@legendapp/state';
import { beforeEach, expect, it, vi } from 'vitest';
import { applyTransferNotificationAction } from './applyTransferNotificationAction';

const warn = vi.hoisted(() => vi.fn());
vi.mock('../logging/createLogger', () => ({ createLogger: () => ({ log() {}, warn }) }));
const system$ = observable<object | null>(null);
vi.mock('../data/system', () => ({
  // A getter, because the mock is loaded before `system$` below the imports is initialised;
  // reading it right away would throw.
  get system$() {
    return system$;
  },
}));

beforeEach(() => {
  vi.useFakeTimers();
  warn.mockClear();
  system$.set(null);
});

it('waits for the user’s data system, but gives up after a while', async () => {
  const pauseAll = vi.fn();
  const applied = applyTransferNotificationAction('pause');
  await vi.advanceTimersByTimeAsync(7000);
  system$.set({ ensureDocuments: async () => ({ pauseAll }) });
  await applied;
  expect(pauseAll).toHaveBeenCalledExactlyOnceWith('download');

  system$.set(null);
  const dropped = applyTransferNotificationAction('resume');
  await vi.advanceTimersByTimeAsync(8000);
  await dropped;
  expect(warn).toHaveBeenCalledExactlyOnceWith('no system after 8000ms; dropping "resume"');
});
