/** What a device says of its room. Null: it doesn't say. */
export type DeviceStorage = {
  totalBytes: number | null;
  availableBytes: number | null;
  /** What a browser grants the application, and how much of that is used. */
  quotaBytes: number | null;
  usageBytes: number | null;
  /** Whether the browser has promised to clear nothing away by itself. */
  persisted: boolean | null;
  deviceMemoryGb: number | null;
  saveData: boolean | null;
  effectiveType: string | null;
};

export const UNKNOWN_DEVICE_STORAGE: DeviceStorage = {
  totalBytes: null,
  availableBytes: null,
  quotaBytes: null,
  usageBytes: null,
  persisted: null,
  deviceMemoryGb: null,
  saveData: null,
  effectiveType: null,
};

/** What the operating system counts for the application. */
export type DeviceAppStorage = {
  /** The application as it was installed. */
  appBytes: number | null;
  dataBytes: number | null;
  cacheBytes: number | null;
  /** Names where the figures come from. */
  source: string;
};

/** A store of files that lets a browser open the application without a network. */
export type OfflineCache = { name: string; bytes: number; entries: number };

/** Never fails: what can't be told stays null. */
export type ProbeDeviceStorage = () => Promise<DeviceStorage>;
export type GetAppStorageStats = () => Promise<DeviceAppStorage | null>;
/** Null on phones, which have the application's files anyway. */
export type ListOfflineCaches = () => Promise<OfflineCache[] | null>;
