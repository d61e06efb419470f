import { HOUR_MS } from '@quorvelane/domain/durations';
import type { DeviceStorage } from '#/device/storage';
import { inTurnOfTabs } from '#/device/tabs';
import type { EngineEvent } from '../cache/createEngineEventBus';
import { GcReason } from '../cache/planGarbageCollection';
import type { DocumentsEngineApi } from '../createDocumentsEngineApi';
import type { StorageReport } from './buildStorageReport';
import { buildStorageSnapshot, personPropertiesFromSnapshot } from './buildStorageSnapshot';

export const SNAPSHOT_INTERVAL_MS = HOUR_MS;
export const UNACTIONABLE_COOLDOWN_MS = HOUR_MS;

type Properties = Readonly<Record<string, unknown>>;

type Options = {
  /** `$set` is about the person who uses the device, not about the event. */
  track: (event: string, properties: Properties & { $set?: Properties }) => void;
  engine: Pick<DocumentsEngineApi, 'events'>;
  measure: () => Promise<StorageReport>;
  probeDevice: () => Promise<DeviceStorage>;
  platform: string;
  /** Shared by all tabs, and by all who use the device. */
  lastSnapshotAt: { read: () => Promise<number | null>; write: (time: number) => Promise<void> };
  clock?: () => number;
};

/**
 * Reports how full the device is: at the start and when files were evicted, but at most once an hour. Returns a
 * function that ends that.
 */
export const startStorageTelemetry = ({
  track,
  engine,
  measure,
  probeDevice,
  platform,
  lastSnapshotAt,
  clock = Date.now,
}: Options) => {
  let isStopped = false;
  let isUnderWay = false;
  let toldUnactionableAt = Number.NEGATIVE_INFINITY;

  const takeSnapshot = async () => {
    const now = clock();
    const last = await lastSnapshotAt.read();
    if (last !== null && now - last < SNAPSHOT_INTERVAL_MS) return;
    // Written before measuring, so that a failure isn't repeated at every start.
    await lastSnapshotAt.write(now);
    const [report, device] = await Promise.all([measure(), probeDevice()]);
    if (isStopped) return;
    const snapshot = buildStorageSnapshot({ report, device, platform, now });
    track('storage:snapshot', { ...snapshot, $set: personPropertiesFromSnapshot(snapshot) });
  };

  const attempt = async () => {
    if (isStopped || isUnderWay) return;
    isUnderWay = true;
    // Failures are ignored: nobody waits for a snapshot.
    await inTurnOfTabs('storage-snapshot', takeSnapshot).catch(() => {});
    isUnderWay = false;
  };

  const handle = (event: EngineEvent) => {
    if (event.type === 'gc:swept') {
      const { reason, footprintBytes, budgetBytes } = event;
      if (reason === GcReason.NothingEvictable) track('storage:gc_nothing_evictable', { footprintBytes, budgetBytes });
      void attempt();
    } else if (event.type === 'cache:quota_exceeded') {
      const { recovered, requestedBytes } = event;
      track('storage:quota_exceeded', { recovered, requestedBytes });
    } else if (event.type === 'cache:usage_unactionable' && clock() - toldUnactionableAt >= UNACTIONABLE_COOLDOWN_MS) {
      toldUnactionableAt = clock();
      const { usageBytes, footprintBytes } = event;
      track('storage:usage_unactionable', { usageBytes, footprintBytes });
    }
  };

  const unsubscribe = engine.events.subscribe(handle);
  void attempt();
  return () => {
    isStopped = true;
    unsubscribe();
  };
};
