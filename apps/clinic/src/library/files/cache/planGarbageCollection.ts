import { WEEK_MS } from '@quorvelane/domain/durations';

/** A file of which the device has a copy. */
export type CacheEntry = {
  /** As `manifestKey` makes it. */
  key: string;
  size: number;
  hash: string | null;
  lastAccessAt: number;
  accessCount: number;
  /** Whether its bytes are only on this device yet. */
  dirty: boolean;
  /** Whether it is kept available offline. */
  pinned: boolean;
};

/** Why nothing is evicted. */
export const GcReason = {
  UnderWatermark: 'under-watermark',
  NothingEvictable: 'nothing-evictable',
  UnknownQuota: 'unknown-quota',
} as const;
export type GcReason = (typeof GcReason)[keyof typeof GcReason];

export type Eviction = { entries: CacheEntry[]; freedBytes: number };

/** Entries with the lowest score are evicted first. */
export type EvictionScore = (entry: CacheEntry) => number;

export const DEFAULT_FRECENCY_HALF_LIFE_MS = WEEK_MS;
const HIGH_WATERMARK = 0.9;
const TARGET_WATERMARK = 0.7;

export const isEvictable = ({ dirty, pinned }: CacheEntry) => !dirty && !pinned;

export const lruScore: EvictionScore = ({ lastAccessAt }) => lastAccessAt;

/** Frecency: how often a file was opened, halved for each half-life since it was opened last. */
export const createFrecencyScore =
  ({ now, halfLifeMs = DEFAULT_FRECENCY_HALF_LIFE_MS }: { now: number; halfLifeMs?: number }): EvictionScore =>
  ({ accessCount, lastAccessAt }) =>
    Math.max(1, accessCount) * 2 ** (-Math.max(0, now - lastAccessAt) / halfLifeMs);

export const sortEvictionCandidates = (entries: readonly CacheEntry[], score = lruScore) =>
  entries.filter(isEvictable).sort((a, b) => score(a) - score(b));

export const pickForEviction = (entries: readonly CacheEntry[], bytesToFree: number): Eviction => {
  const picked: Eviction = { entries: [], freedBytes: 0 };
  for (const entry of entries) {
    if (picked.freedBytes >= bytesToFree) break;
    picked.entries.push(entry);
    picked.freedBytes += entry.size;
  }
  return picked;
};

/** Chooses what the caller should evict: once the high watermark is passed, as much as leads down to the target. */
export const planGarbageCollection = ({
  entries,
  usedBytes,
  budgetBytes,
  highWatermark = HIGH_WATERMARK,
  targetWatermark = TARGET_WATERMARK,
  score = lruScore,
}: {
  entries: readonly CacheEntry[];
  usedBytes: number;
  budgetBytes: number;
  highWatermark?: number;
  targetWatermark?: number;
  score?: EvictionScore;
}): Eviction & { reason?: GcReason } => {
  if (usedBytes <= budgetBytes * highWatermark) {
    return { entries: [], freedBytes: 0, reason: GcReason.UnderWatermark };
  }
  const bytesToFree = Math.ceil(usedBytes - budgetBytes * targetWatermark);
  const picked = pickForEviction(sortEvictionCandidates(entries, score), bytesToFree);
  return picked.entries.length ? picked : { ...picked, reason: GcReason.NothingEvictable };
};
