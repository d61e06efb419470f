import type { UserFiles } from '#/device/files/UserFiles';
import { getAppStorageStats, listOfflineCaches } from '#/device/storage';
import type { DatabaseUsage } from '#/library/data/databaseUsage';
import type { DocumentsEngineApi } from '../createDocumentsEngineApi';
import { measureRenditionCache } from '../renditionCache';
import { buildStorageReport, type StorageReport } from './buildStorageReport';
import {
  FileGrouping,
  groupCachedFiles,
  groupMembers,
  type KeyOfFile,
  labelForCollection,
  MIME_FAMILY_LABELS,
  type MimeFamily,
  mimeFamily,
} from './groupCachedFiles';
import { summarizeOfflineCaches } from './offlineCaches';

export type StorageSources = {
  getDatabaseUsage?: () => Promise<DatabaseUsage>;
  ensureDocuments: () => Promise<Pick<DocumentsEngineApi, 'getCacheUsage' | 'listCachedFiles'>>;
  files: Pick<UserFiles, 'renditions'>;
  /** From file ids to their types. Only asked for the grouping by file format. */
  lookupMimeTypes: (fileIds: string[]) => Promise<ReadonlyMap<string, string | null>>;
};

export type StorageMeasurement = {
  report: StorageReport;
  /** The ids of the files that can be freed, by group. */
  members: ReadonlyMap<string, string[]>;
};

const orNull = <T>(measured: Promise<T>): Promise<T | null> => measured.catch(() => null);

const measureOfflineCaches = async () => {
  const caches = await listOfflineCaches();
  return caches && summarizeOfflineCaches(caches);
};

/**
 * Measures what takes up the application's storage on this device. What can't be measured is absent; it never rejects.
 *
 * In a large clinic, measuring the database takes seconds. `onFirstPart` gets the files and caches before that.
 */
export const measureStorage = async (
  { getDatabaseUsage, ensureDocuments, files, lookupMimeTypes }: StorageSources,
  grouping: FileGrouping = FileGrouping.Collection,
  onFirstPart?: (measurement: StorageMeasurement) => void,
): Promise<StorageMeasurement> => {
  const measureFiles = async () => {
    const engine = await orNull(ensureDocuments());
    const cache = engine && (await orNull(engine.getCacheUsage()));
    return { cache, cached: (engine && (await orNull(engine.listCachedFiles()))) ?? [] };
  };
  const [{ cache, cached }, offline, renditions, deviceApp] = await Promise.all([
    measureFiles(),
    orNull(measureOfflineCaches()),
    measureRenditionCache(files),
    orNull(getAppStorageStats()),
  ]);

  const isByFormat = grouping === FileGrouping.Mime;
  const fileIds = isByFormat ? [...new Set(cached.map(({ fileId }) => fileId))] : [];
  const mimeTypes = fileIds.length > 0 ? await orNull(lookupMimeTypes(fileIds)) : null;
  const keyOf: KeyOfFile = ({ fileId, collection }) => (isByFormat ? mimeFamily(mimeTypes?.get(fileId)) : collection);
  const parts = {
    cache,
    fileGroups: groupCachedFiles(cached, keyOf),
    labelOfGroup: isByFormat ? (key: string) => MIME_FAMILY_LABELS[key as MimeFamily] ?? key : labelForCollection,
    offline,
    renditions,
  };
  const members = groupMembers(cached, keyOf);
  // Without `deviceApp`, whose data includes the database.
  onFirstPart?.({ report: buildStorageReport(parts), members });
  // The database is measured last: it would hold up the engine's queries about files, hundreds of them at its start.
  const database = getDatabaseUsage ? await orNull(getDatabaseUsage()) : null;
  return { report: buildStorageReport({ ...parts, database, deviceApp }), members };
};
