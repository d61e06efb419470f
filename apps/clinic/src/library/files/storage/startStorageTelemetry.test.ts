/*
 * Drives startStorageTelemetry with a hand-set clock, an in-memory time of the last snapshot and a
 * real event bus, then looks at what reached `track`. Tests move `now`, replace `measure` or emit
 * engine events, and call `told` to let pending work finish and read the new event names. The last
 * test checks the contents of a snapshot without starting telemetry.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { beforeEach, expect, it, vi } from 'vitest';
import { UNKNOWN_DEVICE_STORAGE } from '#/device/storage/DeviceStorage';
import { harmlessProperties } from '#/library/tracking/harmlessProperties';
import { createEngineEventBus, type EngineEventBus } from '../cache/createEngineEventBus';
import { EMPTY_CACHE_USAGE } from '../cache/summarizeCache';
import { buildStorageReport, type StorageReport } from './buildStorageReport';
import { buildStorageSnapshot } from './buildStorageSnapshot';
import { startStorageTelemetry } from './startStorageTelemetry';

let now: number;
let last: number | null;
let events: EngineEventBus;
let measure: () => Promise<StorageReport>;
const track = vi.fn();

beforeEach(() => {
  now = 1_800_000_000_000;
  last = null;
  events = createEngineEventBus();
  measure = async () => buildStorageReport({});
  track.mockReset();
});

const start = () =>
  startStorageTelemetry({
    track,
    engine: { events },
    // Wrapped, so that a test can replace `measure` and a telemetry that is already running uses
    // the new one.
    measure: () => measure(),
    probeDevice: async () => UNKNOWN_DEVICE_STORAGE,
    platform: 'web',
    lastSnapshotAt: {
      read: async () => last,
      write: async (time) => {
        last = time;
      },
    },
    clock: () => now,
  });

/** The names of the events since the last call. */
const told = async () => {
  // A timer fires after the queued promise callbacks, which gives the asynchronous snapshot time
  // to reach `track`.
  await new Promise((resolve) => setTimeout(resolve));
  const names = track.mock.calls.map(([name]) => name.replace('storage:', ''));
  track.mockClear();
  return names;
};

it('reports at most once an hour, however often the application starts', async () => {
  const restart = async (minutesLater: number) => {
    now += minutesLater * MINUTE_MS;
    const stop = start();
    const names = await told();
    stop();
    return names;
  };
  expect(await restart(0)).toEqual(['snapshot']);
  expect(await restart(59)).toEqual([]);
  measure = () => Promise.reject(new Error('The disk is damaged'));
  // The hour is over, so a snapshot is tried and fails. Its time was written beforehand, which is
  // why the next start a minute later stays silent although measuring works again.
  expect(await restart(1)).toEqual([]);
  measure = async () => buildStorageReport({});
  expect(await restart(1)).toEqual([]);
  start();
  await told();
  now += 60 * MINUTE_MS;
  // No restart here: the running telemetry tries again because files were swept, 61 minutes after
  // the last written time.
  events.emit({ type: 'gc:swept', reason: 'under-watermark', footprintBytes: 1, budgetBytes: 2 });
  expect(await told()).toEqual(['snapshot']);
});

it('sends nothing once it is stopped, also of what was being measured', async () => {
  // Stopped in the same breath as started. With no earlier snapshot one would be due, so the
  // silence comes from the stop alone.
  start()();
  expect(await told()).toEqual([]);
});

it('passes on what the engine says of a full device, until it is stopped', async () => {
  // Makes the snapshot at the start not due, so that only the engine's events are tracked.
  last = now;
  const stop = start();
  const isFull = { type: 'cache:usage_unactionable', usageBytes: 9, footprintBytes: 8 } as const;
  events.emit({ type: 'gc:swept', reason: 'nothing-evictable', footprintBytes: 1, budgetBytes: 2 });
  events.emit({ type: 'cache:quota_exceeded', recovered: false, requestedBytes: 3 });
  // Checked without waiting, because these events are passed on while `emit` runs.
  expect(track.mock.calls).toEqual([
    ['storage:gc_nothing_evictable', { footprintBytes: 1, budgetBytes: 2 }],
    ['storage:quota_exceeded', { recovered: false, requestedBytes: 3 }],
  ]);
  await told();
  // The minutes add up to 0, 59 and 61. The first event is told, the second falls within the hour
  // after it, and the third is told again.
  for (const minutes of [0, 59, 2]) {
    now += minutes * MINUTE_MS;
    events.emit(isFull);
  }
  expect(await told()).toEqual(['usage_unactionable', 'usage_unactionable']);
  stop();
  now += 120 * MINUTE_MS;
  events.emit(isFull);
  events.emit({ type: 'gc:swept', footprintBytes: 1, budgetBytes: 2 });
  expect(await told()).toEqual([]);
});

it('makes a snapshot that passes the filter for harmless properties as a whole', async () => {
  const cache = { ...EMPTY_CACHE_USAGE, totalBytes: 100, oldestAccessAt: now - 36 * 60 * MINUTE_MS };
  const report = buildStorageReport({
    cache,
    renditions: { bytes: 12, files: 1 },
    deviceApp: { appBytes: 1, dataBytes: 2, cacheBytes: 3, source: 'storage-stats' },
  });
  const device = { ...UNKNOWN_DEVICE_STORAGE, quotaBytes: 1024, usageBytes: 512, effectiveType: '4g' };
  const snapshot = buildStorageSnapshot({ report, device, platform: 'web', now });
  // A field added to the snapshot has to be counted here, and has to pass the filter checked
  // below.
  expect(Object.keys(snapshot)).toHaveLength(37);
  expect(harmlessProperties('storage:snapshot', snapshot)).toEqual(snapshot);
  // The 36 hours round to 2 days, and 512 of 1024 bytes is 0.5. The total of 13 is the
  // installation's 1 byte and 12 of renditions: the application's 2 bytes of data are less than
  // those 12, so no further row is added.
  expect(snapshot).toMatchObject({
    cache_oldest_access_age_days: 2,
    db_bytes: null,
    origin_usage_ratio: 0.5,
    origin_unaccounted_bytes: 400,
    total_bytes: 13,
  });
  // A quota of 0 can't be divided by, and with nothing measured the unaccounted bytes are null
  // although the usage is known.
  const unmeasured = { report: buildStorageReport({}), device: { ...device, quotaBytes: 0 }, platform: 'web', now };
  expect(buildStorageSnapshot(unmeasured)).toMatchObject({ origin_usage_ratio: null, origin_unaccounted_bytes: null });
});
