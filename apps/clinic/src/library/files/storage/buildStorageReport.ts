/*
 * Turns separate measurements of cached files, renditions, database, offline caches and installed
 * application into one flat list of labelled slices with totals. buildStorageReport calls one
 * slicing function per measurement it was given, and the application's slices come last because
 * they are worked out from the sum of the others. Slices without bytes are dropped, except the one
 * for the installation itself. sliceSection then picks the rows of one section from a finished
 * report.
 */
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import type { DeviceAppStorage } from '#/device/storage/DeviceStorage';
import { type DatabaseUsage, DatabaseUsageKind, unaccountedBytes } from '#/library/data/databaseUsage';
import type { CacheUsage } from '../cache/summarizeCache';
import { type CachedFileGroup, labelForCollection } from './groupCachedFiles';
import { OFFLINE_CACHE_LABELS, OfflineCacheKind, type OfflineCacheUsage } from './offlineCaches';

export const StorageSection = { Files: 'files', Database: 'database', Offline: 'offline', App: 'app' } as const;
export type StorageSection = (typeof StorageSection)[keyof typeof StorageSection];

export const StorageGroup = {
  Records: 'records',
  SyncEngine: 'sync_engine',
  Search: 'search',
  CachedFiles: 'cached_files',
  /** Files that nobody can free: they wait for their upload, or are kept on the device. */
  ProtectedFiles: 'protected_files',
  Overhead: 'overhead',
  AppShell: 'app_shell',
} as const;
export type StorageGroup = (typeof StorageGroup)[keyof typeof StorageGroup];

/** What freeing a slice means. `group` is the key of its group of files. */
export type StorageTarget = { kind: 'cache'; group: string } | { kind: 'renditions' };

/**
 * `section` tells which measurement a slice comes from, while `group` cuts across sections:
 * Overhead is used for the database and for the application's other data, AppShell for offline
 * caches and the installation. The prefix of `id` keeps slices from different sources apart, as in
 * `table:files` and `cache:dicom:evictable`.
 */
export type StorageSlice = {
  id: string;
  label: string;
  bytes: number;
  group: StorageGroup;
  section: StorageSection;
  /** How many files, rows or entries these are. */
  items?: number | null;
  /** Only where the slice can be freed. */
  target?: StorageTarget;
};

export type RenditionUsage = { bytes: number; files: number };

/**
 * Null means that something wasn't measured, which is different from a measured zero. The report
 * hands these values on unchanged, so that buildStorageSnapshot can tell the two apart.
 */
type Measured = {
  database: DatabaseUsage | null;
  cache: CacheUsage | null;
  offline: OfflineCacheUsage | null;
  renditions: RenditionUsage | null;
  deviceApp: DeviceAppStorage | null;
};

export type StorageReport = Measured & {
  slices: StorageSlice[];
  totalBytes: number;
  reclaimableBytes: number;
  precision: DatabaseUsage['precision'];
};

export type StorageReportInput = Partial<Measured> & {
  fileGroups?: readonly CachedFileGroup[];
  labelOfGroup?: (key: string) => string;
};

/** Tables with a slice of their own; the others share one. */
const NAMED_TABLES: ReadonlySet<string> = new Set([
  'patient_profiles',
  'patient_appointments',
  'treatments',
  'transactions',
  'todos',
  'patient_documents',
  'files',
  'lab_work_items',
  'filled_forms',
]);

/**
 * sliceOffline walks this list, so it sets the order of the rows. A kind left out here would be
 * missing from the slices and from the total.
 */
const OFFLINE_ORDER = [
  OfflineCacheKind.AppVersion,
  OfflineCacheKind.Runtime,
  OfflineCacheKind.Other,
  OfflineCacheKind.Meta,
] as const;

const sumOf = (slices: readonly { bytes: number }[]) => slices.reduce((sum, { bytes }) => sum + bytes, 0);

/**
 * Drops negative sizes as well as zero, which sliceApp relies on for its remainder.
 */
const hasBytes = ({ bytes }: StorageSlice) => bytes > 0;

/**
 * Splits each group by state, so one group can give up to three rows: with 20 evictable, 5 pending
 * and 0 pinned bytes it gives two. Only the evictable rows and the renditions carry a `target`,
 * because the other files can't be freed.
 */
const sliceFiles = (
  groups: readonly CachedFileGroup[],
  labelOf: (key: string) => string,
  renditions: RenditionUsage | null,
): StorageSlice[] => {
  const section = StorageSection.Files;
  const evictable = groups.map(
    ({ key, evictableBytes, evictableFiles }): StorageSlice => ({
      id: `cache:${key}:evictable`,
      label: `${labelOf(key)} (محفوظة مؤقتاً)`,
      bytes: evictableBytes,
      group: StorageGroup.CachedFiles,
      section,
      items: evictableFiles,
      target: { kind: 'cache', group: key },
    }),
  );
  // Renditions have no collection or format here, so they form a single slice whatever the
  // grouping. Without a measurement it has 0 bytes and the filter below removes it.
  const ofRenditions: StorageSlice = {
    id: 'cache:renditions',
    label: 'نسخ الصور المهيّأة للعرض',
    bytes: renditions?.bytes ?? 0,
    group: StorageGroup.CachedFiles,
    section,
    items: renditions?.files,
    target: { kind: 'renditions' },
  };
  // `state` is both the end of the id and the start of the counter names: 'pending' reads
  // `pendingBytes` and `pendingFiles`.
  const protectedFiles = (state: 'pending' | 'pinned', explanation: string) =>
    groups.map(
      (group): StorageSlice => ({
        id: `cache:${group.key}:${state}`,
        label: `${labelOf(group.key)} (${explanation})`,
        bytes: group[`${state}Bytes`],
        group: StorageGroup.ProtectedFiles,
        section,
        items: group[`${state}Files`],
      }),
    );
  return [
    ...evictable,
    ofRenditions,
    ...protectedFiles('pending', 'بانتظار الرفع'),
    ...protectedFiles('pinned', 'متاحة دون إنترنت'),
  ].filter(hasBytes);
};

/**
 * Adds up tables by entity, then lists the well-known ones largest first and folds the remainder
 * into shared rows. What `unaccountedBytes` reports beyond the tables is split into free space and
 * overhead.
 */
const sliceDatabase = (usage: DatabaseUsage): StorageSlice[] => {
  const section = StorageSection.Database;
  const entities = new Map<string, { bytes: number; rows: number | null }>();
  const rest = { other: 0, search: 0, sync: 0 };
  for (const { entity, kind, bytes, rows } of usage.tables) {
    // Tables without an entity can't get a row of their own, so their bytes go into one of three
    // shared sums, chosen by kind.
    if (entity === null) {
      if (kind === DatabaseUsageKind.SearchIndex) rest.search += bytes;
      else if (kind === DatabaseUsageKind.SyncEngine) rest.sync += bytes;
      else rest.other += bytes;
      continue;
    }
    // Several tables can belong to one entity. A null row count leaves the known count alone: 5
    // and null give 5, 5 and 3 give 8, and the result stays null only if no table had a count.
    const known = entities.get(entity) ?? { bytes: 0, rows: null };
    entities.set(entity, {
      bytes: known.bytes + bytes,
      rows: rows === null ? known.rows : (known.rows ?? 0) + rows,
    });
  }
  const filled = [...entities].filter(([, { bytes }]) => bytes > 0);
  // Their shared slice counts entities in `items`, not rows. Tables without an entity add bytes to
  // it but aren't counted, so `items` is null when it consists of those alone.
  const others = filled.filter(([entity]) => !NAMED_TABLES.has(entity));
  const named = filled
    .filter(([entity]) => NAMED_TABLES.has(entity))
    .map(
      ([entity, { bytes, rows }]): StorageSlice => ({
        id: `table:${entity}`,
        label: `جدول ${getTableNameLabel(entity)}`,
        bytes,
        group: StorageGroup.Records,
        section,
        items: rows,
      }),
    )
    .sort((a, b) => b.bytes - a.bytes);
  const unaccounted = unaccountedBytes(usage);
  // Capped, so that the free and overhead slices together make up exactly the unaccounted bytes.
  // With 50 unaccounted and 30 free, overhead is 20; with 80 reported free, free is cut to 50 and
  // overhead is 0.
  const free = Math.min(usage.freeBytes ?? 0, unaccounted);
  const slices: StorageSlice[] = [
    ...named,
    {
      id: 'table:__other__',
      label: 'جداول أخرى في قاعدة البيانات',
      bytes: rest.other + sumOf(others.map(([, entity]) => entity)),
      group: StorageGroup.Records,
      section,
      items: others.length || null,
    },
    { id: 'db:search', label: 'فهارس البحث', bytes: rest.search, group: StorageGroup.Search, section },
    { id: 'db:sync', label: 'بيانات المزامنة', bytes: rest.sync, group: StorageGroup.SyncEngine, section },
    {
      id: 'db:overhead',
      label: 'فهارس وبيانات إضافية',
      bytes: unaccounted - free,
      group: StorageGroup.Overhead,
      section,
    },
    { id: 'db:free', label: 'مساحة محجوزة غير مستخدمة', bytes: free, group: StorageGroup.Overhead, section },
  ];
  return slices.filter(hasBytes);
};

const sliceOffline = ({ caches }: OfflineCacheUsage): StorageSlice[] =>
  OFFLINE_ORDER.map((kind): StorageSlice => {
    // Caches of the same kind share a row, so several stored application versions show up as one
    // slice with their bytes and entries added.
    const ofKind = caches.filter((cache) => cache.kind === kind);
    return {
      id: `offline:${kind}`,
      label: OFFLINE_CACHE_LABELS[kind],
      bytes: sumOf(ofKind),
      group: StorageGroup.AppShell,
      section: StorageSection.Offline,
      items: ofKind.reduce((sum, { entries }) => sum + entries, 0),
    };
  }).filter(hasBytes);

/** `measuredBytes` are those of the other slices: the operating system counts them among the application's data. */
const sliceApp = ({ appBytes, dataBytes }: DeviceAppStorage, measuredBytes: number): StorageSlice[] => {
  const section = StorageSection.App;
  const install: StorageSlice = {
    id: 'app:install',
    label: 'التطبيق نفسه',
    bytes: appBytes ?? 0,
    group: StorageGroup.AppShell,
    section,
  };
  // What remains of the application's data once the other slices are taken out. With 500 bytes of
  // data and 420 measured it is 80; with 100 bytes of data it would be -320, and the slice is left
  // out.
  const other: StorageSlice = {
    id: 'app:other',
    label: 'بيانات أخرى للتطبيق',
    bytes: (dataBytes ?? 0) - measuredBytes,
    group: StorageGroup.Overhead,
    section,
  };
  return hasBytes(other) ? [install, other] : [install];
};

/** Puts one measurement into the rows of the storage page. What wasn't measured is absent. */
export const buildStorageReport = ({
  database = null,
  cache = null,
  fileGroups = [],
  labelOfGroup = labelForCollection,
  offline = null,
  renditions = null,
  deviceApp = null,
}: StorageReportInput): StorageReport => {
  // File slices depend on `cache`: without it, measured renditions get no row either, which
  // matches `reclaimableBytes` being 0 in that case.
  const slices = [
    ...(cache ? sliceFiles(fileGroups, labelOfGroup, renditions) : []),
    ...(database ? sliceDatabase(database) : []),
    ...(offline ? sliceOffline(offline) : []),
  ];
  // Has to follow the other slices, since their sum is subtracted from the application's data. The
  // sum is taken before the new slices are pushed, so they don't count themselves.
  if (deviceApp) slices.push(...sliceApp(deviceApp, sumOf(slices)));
  // `totalBytes` is the sum of the slices, but `reclaimableBytes` comes from the cache's own
  // counters. It therefore holds even when `fileGroups` is empty and no file rows exist.
  return {
    slices,
    totalBytes: sumOf(slices),
    reclaimableBytes: cache ? cache.evictableBytes + (renditions?.bytes ?? 0) : 0,
    precision: database?.precision ?? 'logical',
    cache,
    renditions,
    database,
    offline,
    deviceApp,
  };
};

export const sliceSection = (
  { slices }: StorageReport,
  section: StorageSection,
): { slices: StorageSlice[]; totalBytes: number } => {
  // A section that wasn't measured gives an empty list and a total of 0, so callers can't tell it
  // from an empty one by this result.
  const ofSection = slices.filter((slice) => slice.section === section);
  return { slices: ofSection, totalBytes: sumOf(ofSection) };
};
