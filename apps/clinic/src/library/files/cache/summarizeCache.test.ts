/*
 * Sums up four entries whose sizes are different powers of ten, so that the digits of a sum tell
 * which entries went into it: 1100 evictable bytes are the third and the fourth.
 */
import { expect, it } from 'vitest';
import type { CacheEntry } from './planGarbageCollection';
import { EMPTY_CACHE_USAGE, NO_FILES, summarizeCache } from './summarizeCache';

it('sums up files by whether they can be freed, in total and for each collection', () => {
  const entry = (key: string, size: number, about: Partial<CacheEntry> = {}): CacheEntry => ({
    key,
    size,
    hash: 'known',
    lastAccessAt: 9,
    accessCount: 1,
    dirty: false,
    pinned: false,
    ...about,
  });
  // The second entry is both dirty and pinned, and must count as pending only. The last key has
  // nothing before its slash, so its collection is "unknown".
  const usage = summarizeCache([
    entry('profile_picture/a', 1, { pinned: true, lastAccessAt: 5 }),
    entry('patient_document/b', 10, { dirty: true, pinned: true, hash: null }),
    entry('patient_document/c', 100),
    entry('/d', 1000),
  ]);
  // The collections come by size, 1000, 110 and 1, and not in the order of the entries.
  expect(usage).toEqual({
    totalBytes: 1111,
    totalFiles: 4,
    pendingBytes: 10,
    pendingFiles: 1,
    evictableBytes: 1100,
    evictableFiles: 2,
    pinnedBytes: 1,
    pinnedFiles: 1,
    unhashedFiles: 1,
    oldestAccessAt: 5,
    byCollection: [
      {
        ...NO_FILES,
        collection: 'unknown',
        totalBytes: 1000,
        totalFiles: 1,
        evictableBytes: 1000,
        evictableFiles: 1,
      },
      {
        collection: 'patient_document',
        totalBytes: 110,
        totalFiles: 2,
        pendingBytes: 10,
        pendingFiles: 1,
        evictableBytes: 100,
        evictableFiles: 1,
        pinnedBytes: 0,
        pinnedFiles: 0,
      },
      { ...NO_FILES, collection: 'profile_picture', totalBytes: 1, totalFiles: 1, pinnedBytes: 1, pinnedFiles: 1 },
    ],
  });
  expect(summarizeCache([])).toEqual(EMPTY_CACHE_USAGE);
});
