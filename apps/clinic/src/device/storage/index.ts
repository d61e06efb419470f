import { requireOptionalNativeModule } from 'expo';
import { Paths } from 'expo-file-system';
import {
  type DeviceAppStorage,
  type GetAppStorageStats,
  type ListOfflineCaches,
  type ProbeDeviceStorage,
  UNKNOWN_DEVICE_STORAGE,
} from './DeviceStorage';

export type { DeviceAppStorage, DeviceStorage, OfflineCache } from './DeviceStorage';

type NativeModule = { getAppStorageStats(): Promise<DeviceAppStorage> };

// Builds without it run on; the storage page then leaves the application's own size out.
const native = requireOptionalNativeModule<NativeModule>('AppStorageStats');

export const probeDeviceStorage: ProbeDeviceStorage = async () => {
  const device = { ...UNKNOWN_DEVICE_STORAGE };
  try {
    device.totalBytes = Paths.totalDiskSpace ?? null;
    device.availableBytes = Paths.availableDiskSpace ?? null;
  } catch {
    // What the system can't tell stays unknown.
  }
  return device;
};

export const getAppStorageStats: GetAppStorageStats = async () =>
  native?.getAppStorageStats().catch(() => null) ?? null;

export const listOfflineCaches: ListOfflineCaches = async () => null;
