/*
 * Sorts the browser's offline caches into kinds by their names and adds up their sizes. The kinds
 * also select the labels that buildStorageReport shows.
 */
import type { OfflineCache } from '#/device/storage/DeviceStorage';

export const OfflineCacheKind = {
  AppVersion: 'app_version',
  Runtime: 'runtime',
  Meta: 'meta',
  Other: 'other',
} as const;
export type OfflineCacheKind = (typeof OfflineCacheKind)[keyof typeof OfflineCacheKind];

export const OFFLINE_CACHE_LABELS: Readonly<Record<OfflineCacheKind, string>> = {
  app_version: 'نسخة التطبيق للعمل دون إنترنت',
  runtime: 'ملفات جرى تحميلها أثناء الاستخدام',
  meta: 'بيانات تنظيمية',
  other: 'ذاكرة مؤقتة أخرى',
};

export type OfflineCacheUsage = {
  /** The largest first. */
  caches: { kind: OfflineCacheKind; bytes: number; entries: number }[];
  totalBytes: number;
  appVersions: number;
};

/**
 * The order matters: a name that contains 'precache-' counts as an application version even if it
 * ends in 'runtime'.
 */
const kindOf = (name: string): OfflineCacheKind => {
  if (name.includes('precache-')) return OfflineCacheKind.AppVersion;
  if (name.endsWith('offline-meta')) return OfflineCacheKind.Meta;
  return name.endsWith('runtime') ? OfflineCacheKind.Runtime : OfflineCacheKind.Other;
};

/**
 * `map` makes a new array first, so sorting leaves the caller's list as it was. `appVersions`
 * counts caches, so two precaches give 2.
 */
export const summarizeOfflineCaches = (caches: readonly OfflineCache[]): OfflineCacheUsage => ({
  caches: caches
    .map(({ name, bytes, entries }) => ({ kind: kindOf(name), bytes, entries }))
    .sort((a, b) => b.bytes - a.bytes),
  totalBytes: caches.reduce((sum, { bytes }) => sum + bytes, 0),
  appVersions: caches.filter(({ name }) => kindOf(name) === OfflineCacheKind.AppVersion).length,
});
