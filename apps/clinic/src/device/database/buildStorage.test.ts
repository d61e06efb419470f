/*
 * Builds the storage driver into a temporary folder, imports it from there, and runs the shared
 * storage tests and two of its own against it. Each tab is an engine opened on a `Disk`. Tabs
 * given the same disk and `locks` work on one database together, while a copy of the disk shows
 * what a later start would find there.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { buildStorage } from '../../../buildStorage.mjs';
import type { Disk } from './fixtures/Disk';
import { type Driver, openEngine } from './fixtures/openEngine';
import { stubTabs } from './fixtures/stubTabs';
import { makeDisk, save, stored, testStorage, whole } from './fixtures/testStorage';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-storage-'));
let driver: Driver;
beforeAll(async () => {
  const file = join(folder, 'storage.mjs');
  writeFileSync(file, await buildStorage());
  driver = (await import(/* @vite-ignore */ pathToFileURL(file).href)).OPFSWriteAheadVFS;
});
afterAll(() => rmSync(folder, { recursive: true }));

/**
 * Without `locks`, each call gets new ones, so the tab shares them with no other.
 */
const openTab = async (disk: Disk, locks = stubTabs()) => {
  const run = await openEngine((name) => disk.open(name), { driver, locks });
  // So small that the engine stores parts of a save before its end, and reads them again.
  await run('PRAGMA cache_size = 10');
  return run;
};

testStorage((disk) => openTab(disk));

/** For what is still being moved from a log to its database when a test ends. */
const REST_MS = 100;
afterEach(() => new Promise((resolve) => setTimeout(resolve, REST_MS)));

it('loses nothing when the storage is full', async () => {
  const before = await makeDisk((disk) => openTab(disk));
  for (const room of [0, 20_000, 60_000, 120_000]) {
    const disk = before.copy();
    const run = await openTab(disk);
    // Set only after opening, so that the save meets the limit, not the opening. With 500,000
    // bytes used and 20,000 of room, the limit is 520,000.
    disk.room = disk.used + room;
    await expect(save(run, 2)).rejects.toThrow();
    const next = await openTab(disk.copy());
    expect(await stored(next)).toEqual(whole(1));
    await save(next, 3);
    expect(await stored(next)).toEqual(whole(1, 3));
  }
});

it('shows each save to the other tabs, also while the log is moved to the database', async () => {
  const disk = await makeDisk((disk) => openTab(disk));
  const locks = stubTabs();
  const tabs = [await openTab(disk, locks), await openTab(disk, locks)] as const;
  await tabs[0]('PRAGMA journal_size_limit = 20');
  const saves = [1];
  for (let number = 2; number <= 8; number++) {
    // The tabs take turns: the second writes save 2, the first writes save 3, and the other one
    // reads.
    const [writer, reader] = number % 2 ? tabs : [tabs[1], tabs[0]];
    await save(writer, number);
    saves.push(number);
    // Other tabs learn of a save by a message, so the reader may lag for a moment.
    await vi.waitFor(async () => expect(await stored(reader)).toEqual(whole(...saves)));
  }
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(...saves));
});
