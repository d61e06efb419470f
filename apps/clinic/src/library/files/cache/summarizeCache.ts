/*
 * Adds up cache entries in one pass, into a total and into one set of counters per collection.
 * Each entry counts twice in a set: under "total" and under exactly one of pending, evictable or
 * pinned, so these three add up to the total.
 */
import { type CacheEntry, isEvictable } from './planGarbageCollection';

export const NO_FILES = {
  totalBytes: 0,
  totalFiles: 0,
  pendingBytes: 0,
  pendingFiles: 0,
  evictableBytes: 0,
  evictableFiles: 0,
  pinnedBytes: 0,
  pinnedFiles: 0,
};
/** The sizes and numbers of some files, by whether they can be freed. */
export type FileCounters = typeof NO_FILES;

export type CacheUsage = FileCounters & {
  unhashedFiles: number;
  oldestAccessAt: number | null;
  /** The largest first. */
  byCollection: (FileCounters & { collection: string })[];
};

export const EMPTY_CACHE_USAGE: CacheUsage = { ...NO_FILES, unhashedFiles: 0, oldestAccessAt: null, byCollection: [] };

/**
 * "scans/7" gives "scans"; a key without a slash, or with one at its start, gives "unknown".
 */
export const collectionOfKey = (key: string) => (key.indexOf('/') > 0 ? key.slice(0, key.indexOf('/')) : 'unknown');

/** A file that still waits for its upload counts as pending, pinned or not. */
const classOf = (entry: CacheEntry) => (entry.dirty ? 'pending' : isEvictable(entry) ? 'evictable' : 'pinned');

export const summarizeCache = (entries: readonly CacheEntry[]): CacheUsage => {
  // The copy keeps the shared constant at zero. Its `byCollection` is still the constant's own
  // array, so it must be replaced, as below, and not pushed to.
  const usage = { ...EMPTY_CACHE_USAGE };
  const collections = new Map<string, CacheUsage['byCollection'][number]>();
  for (const entry of entries) {
    const collection = collectionOfKey(entry.key);
    const ofCollection = collections.get(collection) ?? { collection, ...NO_FILES };
    collections.set(collection, ofCollection);
    for (const counters of [usage, ofCollection]) {
      for (const group of ['total', classOf(entry)] as const) {
        counters[`${group}Bytes`] += entry.size;
        counters[`${group}Files`] += 1;
      }
    }
    if (entry.hash === null) usage.unhashedFiles += 1;
    // The first entry stands in for the null, which `Math.min` would take for 0.
    usage.oldestAccessAt = Math.min(usage.oldestAccessAt ?? entry.lastAccessAt, entry.lastAccessAt);
  }
  usage.byCollection = [...collections.values()].sort((a, b) => b.totalBytes - a.totalBytes);
  return usage;
};
