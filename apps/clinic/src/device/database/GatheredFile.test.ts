import { expect, it } from 'vitest';
import type { Disk } from './fixtures/Disk';
import { openEngine } from './fixtures/openEngine';
import { makeDisk, save, stored, testStorage, whole } from './fixtures/testStorage';
import { GatheredFile } from './GatheredFile.js';

const openTab = async (disk: Disk) => {
  const run = await openEngine((name) => new GatheredFile(disk.open(name)));
  // So small that the engine stores parts of a save before its end.
  await run('PRAGMA cache_size = 10');
  return run;
};

testStorage(openTab);

it('loses nothing when the storage is full, and saves again when it is not', async () => {
  const before = await makeDisk(openTab);
  for (const room of [0, 20_000, 60_000, 120_000]) {
    const disk = before.copy();
    const run = await openTab(disk);
    disk.room = disk.used + room;
    await expect(save(run, 2)).rejects.toThrow();
    await run('ROLLBACK').catch(() => {});
    // The first question may still be answered by the failure.
    await stored(run).catch(() => {});
    expect(await stored(run)).toEqual(whole(1));
    disk.room = Number.POSITIVE_INFINITY;
    await save(run, 3);
    expect(await stored(run)).toEqual(whole(1, 3));
    expect(await stored(await openTab(disk.copy()))).toEqual(whole(1, 3));
  }
});

it('joins the engine’s consecutive writes', async () => {
  const before = await makeDisk(openTab);
  const counts = [];
  for (const isGathered of [true, false]) {
    const disk = before.copy();
    const run = await openEngine((name) => (isGathered ? new GatheredFile(disk.open(name)) : disk.open(name)));
    await save(run, 2);
    counts.push(disk.writes);
  }
  expect(counts[0]).toBeLessThan((counts[1] ?? 0) / 3);
});
