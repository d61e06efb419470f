import {
  type GetAppStorageStats,
  type ListOfflineCaches,
  type OfflineCache,
  type ProbeDeviceStorage,
  UNKNOWN_DEVICE_STORAGE,
} from './DeviceStorage';

export type { DeviceAppStorage, DeviceStorage, OfflineCache } from './DeviceStorage';

/** What only some browsers tell. */
type Talkative = Navigator & {
  deviceMemory?: number;
  connection?: { saveData?: boolean; effectiveType?: string };
};

export const probeDeviceStorage: ProbeDeviceStorage = async () => {
  const { storage, deviceMemory, connection } = navigator as Talkative;
  const { quota, usage } = (await storage?.estimate?.().catch(() => undefined)) ?? {};
  return {
    ...UNKNOWN_DEVICE_STORAGE,
    quotaBytes: quota ?? null,
    usageBytes: usage ?? null,
    persisted: (await storage?.persisted?.().catch(() => undefined)) ?? null,
    deviceMemoryGb: deviceMemory ?? null,
    saveData: connection?.saveData ?? null,
    effectiveType: connection?.effectiveType ?? null,
  };
};

/** Browsers count a page's room as a whole. */
export const getAppStorageStats: GetAppStorageStats = async () => null;

const measureCache = async (name: string): Promise<OfflineCache> => {
  const cache = await caches.open(name);
  const requests = await cache.keys();
  let bytes = 0;
  // One after the other: together they would be in memory all at once.
  for (const request of requests) bytes += (await (await cache.match(request))?.blob())?.size ?? 0;
  return { name, bytes, entries: requests.length };
};

export const listOfflineCaches: ListOfflineCaches = async () => {
  // Browsers offer it to secure pages only.
  if (!globalThis.caches) return null;
  const measured: OfflineCache[] = [];
  for (const name of await caches.keys()) measured.push(await measureCache(name));
  return measured;
};
