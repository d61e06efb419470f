/*
 * Checks which files a plan evicts and why it may evict none. Each row of the table overrides some
 * arguments of a plan with a budget of 1000 bytes, and each file has 100 bytes.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { type CacheEntry, createFrecencyScore, planGarbageCollection } from './planGarbageCollection';

const NOW = 100 * DAY_MS;
const entry = (key: string, about: Partial<CacheEntry> = {}): CacheEntry => ({
  key,
  size: 100,
  hash: null,
  lastAccessAt: NOW,
  accessCount: 1,
  dirty: false,
  pinned: false,
  ...about,
});
/**
 * By last access the order is often, lately, today. By frecency it is lately (about 0.91), today
 * (1), often (4 halved once, so 2).
 */
const entries = [
  entry('today'),
  entry('unsent', { lastAccessAt: 1, dirty: true }),
  entry('kept', { lastAccessAt: 1, pinned: true }),
  entry('often', { lastAccessAt: NOW - 7 * DAY_MS, accessCount: 4 }),
  entry('lately', { lastAccessAt: NOW - DAY_MS }),
];

// At 901 used bytes the target of 700 asks for 201, hence three files; at 950 with a target of
// 900, one file covers the 50.
it.each([
  ['nothing at the watermark', { usedBytes: 900 }, [], 'under-watermark'],
  ['files above the watermark, down to the target', { usedBytes: 901 }, ['often', 'lately', 'today'], undefined],
  ['fewer files with a nearer target', { usedBytes: 950, targetWatermark: 0.9 }, ['often'], undefined],
  [
    'files by frecency',
    { usedBytes: 950, targetWatermark: 0.9, score: createFrecencyScore({ now: NOW }) },
    ['lately'],
    undefined,
  ],
  ['files always, with a watermark of 0', { usedBytes: 1, highWatermark: 0, targetWatermark: 0 }, ['often'], undefined],
  ['nothing where all files are needed', { usedBytes: 950, entries: entries.slice(1, 3) }, [], 'nothing-evictable'],
])('evicts %s', (_, about, keys, reason) => {
  const plan = planGarbageCollection({ entries, budgetBytes: 1000, ...about });
  expect(plan.entries.map(({ key }) => key)).toEqual(keys);
  expect(plan.freedBytes).toBe(keys.length * 100);
  expect(plan.reason).toBe(reason);
});
