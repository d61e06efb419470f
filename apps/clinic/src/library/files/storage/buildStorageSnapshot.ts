/*
 * Flattens a storage report and the figures of the device into one object with a fixed set of
 * keys, in which null stands for what is unknown. personPropertiesFromSnapshot then copies a few
 * of these fields under prefixed names. The current time is passed in as `now`, so the same input
 * gives the same result.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { DeviceStorage } from '#/device/storage';
import type { StorageReport } from './buildStorageReport';

type Input = { report: StorageReport; device: DeviceStorage; platform: string; now: number };

/** A device's storage as analytics gets it: numbers, and nothing about single files. Null: it could not be measured. */
export const buildStorageSnapshot = ({ report, device, platform, now }: Input) => {
  const { cache, renditions, database, offline, deviceApp } = report;
  const { quotaBytes: quota, usageBytes: usage } = device;
  // Zero is kept and only missing values are dropped, since an empty list later means that nothing
  // can be said about unaccounted bytes. Renditions are added to the sum but don't count as a
  // measurement here. With 100 cached bytes, 12 of renditions and a usage of 512, 400 remain
  // unaccounted.
  const accounted = [cache?.totalBytes, database?.fileBytes, offline?.totalBytes].filter((bytes) => bytes != null);
  const accountedBytes = accounted.reduce((sum, bytes) => sum + bytes, renditions?.bytes ?? 0);
  // Becomes an age in whole days: 36 hours are 1.5 days and round to 2. An access time later than
  // `now` gives 0 instead of a negative age.
  const oldestAccess = cache?.oldestAccessAt ?? null;
  return {
    platform,
    cache_bytes: cache?.totalBytes ?? null,
    cache_files: cache?.totalFiles ?? null,
    cache_evictable_bytes: cache?.evictableBytes ?? null,
    cache_evictable_files: cache?.evictableFiles ?? null,
    cache_pending_bytes: cache?.pendingBytes ?? null,
    cache_pending_files: cache?.pendingFiles ?? null,
    cache_pinned_bytes: cache?.pinnedBytes ?? null,
    cache_pinned_files: cache?.pinnedFiles ?? null,
    cache_unhashed_files: cache?.unhashedFiles ?? null,
    cache_oldest_access_age_days: oldestAccess === null ? null : Math.max(0, Math.round((now - oldestAccess) / DAY_MS)),
    cache_collections: cache?.byCollection.length ?? null,
    rendition_bytes: renditions?.bytes ?? null,
    rendition_files: renditions?.files ?? null,
    db_bytes: database?.fileBytes ?? null,
    db_free_bytes: database?.freeBytes ?? null,
    db_tables: database?.tables.length ?? null,
    db_precision: database?.precision ?? null,
    offline_bytes: offline?.totalBytes ?? null,
    offline_caches: offline?.caches.length ?? null,
    offline_app_versions: offline?.appVersions ?? null,
    app_install_bytes: deviceApp?.appBytes ?? null,
    app_data_bytes: deviceApp?.dataBytes ?? null,
    app_os_cache_bytes: deviceApp?.cacheBytes ?? null,
    app_stats_source: deviceApp?.source ?? null,
    device_total_bytes: device.totalBytes,
    device_available_bytes: device.availableBytes,
    origin_quota_bytes: quota,
    origin_usage_bytes: usage,
    origin_usage_ratio:
      usage === null || quota === null || quota <= 0 ? null : Math.round((usage / quota) * 1000) / 1000,
    origin_unaccounted_bytes: usage === null || accounted.length === 0 ? null : Math.max(0, usage - accountedBytes),
    persisted: device.persisted,
    device_memory_gb: device.deviceMemoryGb,
    save_data: device.saveData,
    effective_type: device.effectiveType,
    total_bytes: report.totalBytes,
    reclaimable_bytes: report.reclaimableBytes,
  };
};

export type StorageSnapshot = ReturnType<typeof buildStorageSnapshot>;

/**
 * These must be keys of the snapshot, because `snapshot[name]` is checked against its type. Each
 * is sent with a prefix, such as `storage_platform`.
 */
const OF_THE_PERSON = [
  'platform',
  'persisted',
  'device_memory_gb',
  'origin_quota_bytes',
  'device_total_bytes',
  'db_precision',
] as const;

/** Lasting properties of the person's device, to find people who run out of storage. */
export const personPropertiesFromSnapshot = (snapshot: StorageSnapshot): Record<string, unknown> =>
  Object.fromEntries(OF_THE_PERSON.map((name) => [`storage_${name}`, snapshot[name]]));
