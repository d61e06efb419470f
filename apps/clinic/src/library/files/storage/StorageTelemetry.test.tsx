/*
 * Mounts the component with a fake clock, system and analytics client, and fulfils its conditions
 * one at a time: consent, then the first sync. Measuring may start only when both hold and the
 * quiet time has passed.
 */
import { observable } from '@legendapp/state';
import { act, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { consentGate$ } from '#/library/analytics/consent';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import { UserProvider } from '#/library/user/userContext';
import { createEngineEventBus } from '../cache/createEngineEventBus';
import StorageTelemetry from './StorageTelemetry';

/**
 * Hoisted because vi.mock is moved to the top of the module, above ordinary constants.
 */
const identify = vi.hoisted(() => vi.fn());
vi.mock('#/library/analytics/getAnalyticsClient', () => ({ getAnalyticsClient: async () => ({ identify }) }));

/**
 * The mock reads `current` at each call, so every test can be given a fresh system.
 */
const system = vi.hoisted(() => ({ current: {} as object }));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => system.current }));

const measure = vi.fn(async () => ({ tables: [], fileBytes: 4096, freeBytes: 0, precision: 'logical' }));
const track = vi.fn();
const isSynced$ = observable(false);

beforeEach(() => {
  vi.useFakeTimers();
  system.current = {
    getIsFirstSyncCompleted$: () => isSynced$,
    getDatabaseUsage: measure,
    // Nothing is cached here, which leaves the 4096 bytes of the database as the only size to
    // report.
    ensureDocuments: async () => ({
      events: createEngineEventBus(),
      getCacheUsage: async () => null,
      listCachedFiles: async () => [],
    }),
    files: { renditions: { list: async () => [] } },
  };
});
afterEach(() => vi.useRealTimers());

it('measures some time after the first sync, and only if the user allows analytics', async () => {
  // Advancing within act lets the timers, their promises and React's updates settle before the
  // next check.
  const wait = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
  consentGate$.set('blocked');
  render(
    <TrackEventProvider value={track}>
      <UserProvider value={{ userId: 'rana' } as never}>
        <StorageTelemetry />
      </UserProvider>
    </TrackEventProvider>,
  );
  await wait(600);
  act(() => consentGate$.set('allowed'));
  await wait(600);
  // The wait starts only now, as the 1200 seconds before lacked a condition. After 10 seconds the
  // 30 of quiet aren't over; after 70 the measurement is done.
  act(() => isSynced$.set(true));
  await wait(10);
  expect(measure).not.toHaveBeenCalled();
  await wait(60);
  expect(measure).toHaveBeenCalledOnce();
  const [[event, properties]] = track.mock.calls as [[string, object]];
  expect([event, properties]).toEqual([
    'storage:snapshot',
    expect.objectContaining({ platform: 'web', db_bytes: 4096 }),
  ]);
  // These properties belong to the user and go to identify instead.
  expect(properties).not.toHaveProperty('$set');
  expect(identify).toHaveBeenCalledWith('rana', expect.objectContaining({ storage_platform: 'web' }));
});
