import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Disk } from './fixtures/Disk';
import { openEngine } from './fixtures/openEngine';
import { GatheredFile } from './GatheredFile.js';

// The engine reports each failure there, too.
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const open = async (disk: Disk) => {
  const run = await openEngine((name) => new GatheredFile(disk.open(name)));
  // So small that the engine stores parts of a save before its end.
  await run('PRAGMA cache_size = 10');
  return run;
};
type Run = Awaited<ReturnType<typeof open>>;

const ROWS = 300;
const save = (run: Run, number: number) =>
  run(`BEGIN IMMEDIATE;
    WITH RECURSIVE row(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM row WHERE n < ${ROWS})
      INSERT INTO patients SELECT hex(randomblob(16)), ${number}, hex(randomblob(100)) FROM row;
    UPDATE patients SET note = note || 'x' WHERE rowid % 5 = 0;
    COMMIT`);
const stored = async (run: Run) => ({
  check: await run('PRAGMA integrity_check'),
  saves: await run('SELECT save, count(*) FROM patients GROUP BY save'),
});
const whole = (...saves: number[]) => ({ check: [['ok']], saves: saves.map((number) => [number, ROWS]) });

const makeDisk = async () => {
  const disk = new Disk();
  const run = await open(disk);
  await run(
    'CREATE TABLE patients (id TEXT PRIMARY KEY, save INTEGER, note TEXT); CREATE INDEX notes ON patients (note)',
  );
  await save(run, 1);
  return disk;
};

it('keeps all of a save or nothing, whenever its tab is closed', async () => {
  const before = await makeDisk();
  const undisturbed = before.copy();
  await save(await open(undisturbed), 2);
  const step = Math.ceil(undisturbed.writes / 12);
  for (let lastWrite = 0; lastWrite <= undisturbed.writes; lastWrite += step) {
    const disk = before.copy();
    const run = await open(disk);
    disk.lastWrite = lastWrite;
    const isSaved = await save(run, 2).then(
      () => true,
      () => false,
    );
    const found = await stored(await open(disk.copy()));
    expect([whole(1, 2), ...(isSaved ? [] : [whole(1)])]).toContainEqual(found);
  }
});

it('loses nothing when the storage is full, and saves again when it is not', async () => {
  const before = await makeDisk();
  for (const room of [0, 20_000, 60_000, 120_000]) {
    const disk = before.copy();
    const run = await open(disk);
    disk.room = disk.used + room;
    await expect(save(run, 2)).rejects.toThrow();
    await run('ROLLBACK').catch(() => {});
    // The first question may still be answered by the failure.
    await stored(run).catch(() => {});
    expect(await stored(run)).toEqual(whole(1));
    disk.room = Number.POSITIVE_INFINITY;
    await save(run, 3);
    expect(await stored(run)).toEqual(whole(1, 3));
    expect(await stored(await open(disk.copy()))).toEqual(whole(1, 3));
  }
});

it('writes at once what the engine writes piece by piece', async () => {
  const before = await makeDisk();
  const counts = [];
  for (const isGathered of [true, false]) {
    const disk = before.copy();
    const run = await openEngine((name) => (isGathered ? new GatheredFile(disk.open(name)) : disk.open(name)));
    await save(run, 2);
    counts.push(disk.writes);
  }
  expect(counts[0]).toBeLessThan((counts[1] ?? 0) / 3);
});
