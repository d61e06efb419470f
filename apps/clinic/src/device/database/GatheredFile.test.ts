/*
 * Runs the shared storage tests on an engine whose files are wrapped in `GatheredFile`, then
 * compares the disk calls of a save with and without the wrapper.
 */
import { expect, it } from 'vitest';
import type { Disk } from './fixtures/Disk';
import { openEngine } from './fixtures/openEngine';
import { makeDisk, save, testStorage } from './fixtures/testStorage';
import { GatheredFile } from './GatheredFile.js';

const openTab = async (disk: Disk) => {
  // The journal alone gets `undoes`, so that truncating it is flushed at once.
  const run = await openEngine((name) => new GatheredFile(disk.open(name), name.endsWith('-journal')));
  // So small that the engine stores parts of a save before its end.
  await run('PRAGMA cache_size = 10');
  return run;
};

testStorage(openTab);

it('joins the engine’s consecutive writes', async () => {
  const before = await makeDisk(openTab);
  const counts = [];
  for (const isGathered of [true, false]) {
    const disk = before.copy();
    const run = await openEngine((name) => (isGathered ? new GatheredFile(disk.open(name)) : disk.open(name)));
    await save(run, 2);
    counts.push(disk.calls);
  }
  // If 90 calls are counted without the buffer, at most 29 may be counted with it.
  expect(counts[0]).toBeLessThan((counts[1] ?? 0) / 3);
});
