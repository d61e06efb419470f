/*
 * Builds the changed Chromium driver once, imports it from a temporary folder and runs SQL through
 * it on a simulated `Disk`. A small `journal_size_limit` makes a new log begin after few pages.
 * The tests then disturb the disk with too little room, a failing flush or overwritten bytes. What
 * was saved is mostly read back by opening a copy of the disk, so that nothing held by the open
 * connection counts.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { Disk } from '../fixtures/Disk';
import { type Driver, openEngine } from '../fixtures/openEngine';
import { stubTabs } from '../fixtures/stubTabs';
import { makeDisk, save, stored, testStorage, whole } from '../fixtures/testStorage';
import { buildStorage } from './buildStorage.mjs';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-storage-'));
let driver: Driver;
beforeAll(async () => {
  const file = join(folder, 'storage.mjs');
  // A real file, because the built module is imported by its URL, and the checkpoint worker is
  // later put beside it to import the same one.
  writeFileSync(file, await buildStorage());
  // The driver's own keeps each closed tab in memory.
  vi.stubGlobal(
    'FinalizationRegistry',
    class {
      register() {}
    },
  );
  driver = (await import(/* @vite-ignore */ pathToFileURL(file).href)).OPFSWriteAheadVFS;
});
afterAll(() => rmSync(folder, { recursive: true }));

const openTab = async (disk: Disk, locks = stubTabs()) => {
  const run = await openEngine((name) => disk.open(name), { driver, locks });
  // So small that the engine stores parts of a save before its end, and reads them again.
  await run('PRAGMA synchronous = FULL; PRAGMA cache_size = 10; PRAGMA journal_size_limit = 40');
  return run;
};

// Hands over the disk alone, so each call gets stub locks of its own.
testStorage((disk) => openTab(disk));

/** For what is still being moved from a log to its database when a test ends. */
const REST_MS = 100;
const rest = () => new Promise((resolve) => setTimeout(resolve, REST_MS));
afterEach(rest);

it('shows each save to the other tabs, also while the log is moved to the database', async () => {
  const disk = await makeDisk((disk) => openTab(disk));
  const locks = stubTabs();
  const tabs = [await openTab(disk, locks), await openTab(disk, locks)] as const;
  await tabs[0]('PRAGMA journal_size_limit = 20');
  const saves = [1];
  for (let number = 2; number <= 8; number++) {
    // The second tab saves the even numbers and the first the odd ones, so each has to go on
    // behind what the other wrote.
    const [writer, reader] = number % 2 ? tabs : [tabs[1], tabs[0]];
    await save(writer, number);
    saves.push(number);
    // The other tab may learn of a save a moment after its commit, so it is asked until it has
    // them all.
    await vi.waitFor(async () => expect(await stored(reader)).toEqual(whole(...saves)));
  }
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(...saves));
});

it('opens when the storage is full, and saves once it is not', async () => {
  const disk = await makeDisk((disk) => openTab(disk));
  // Not one more byte fits, yet opening and reading have to work.
  disk.room = disk.used;
  const run = await openTab(disk);
  expect(await stored(run)).toEqual(whole(1));
  await expect(save(run, 2)).rejects.toThrow();
  disk.room = Number.POSITIVE_INFINITY;
  // The failed save may have left a transaction open or not. If there is none, ROLLBACK itself
  // fails, which doesn't matter here.
  await run('ROLLBACK').catch(() => {});
  await save(run, 3);
  // If the undone deletion left a trace in the log, the copy opened next would lack rows.
  await run('BEGIN IMMEDIATE; DELETE FROM patients; ROLLBACK');
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(1, 3));
});

it('fails only at the end of a save that is too large for the storage', async () => {
  const disk = await makeDisk((disk) => openTab(disk));
  const run = await openTab(disk);
  // Each row has 40,000 hex digits, so 100 rows need about 4 MB where 50,000 bytes are left. The
  // cache of 10 pages can't hold them either: the driver gets pages long before COMMIT, and the
  // count has to find them again.
  disk.room = disk.used + 50_000;
  await run('BEGIN IMMEDIATE');
  for (let number = 0; number < 100; number++) {
    await run(`INSERT INTO patients VALUES (hex(randomblob(16)), 2, hex(zeroblob(20000)))`);
  }
  expect(await run('SELECT count(*) FROM patients WHERE save = 2')).toEqual([[100]]);
  await expect(run('COMMIT')).rejects.toThrow('disk I/O error');
  disk.room = Number.POSITIVE_INFINITY;
  await save(run, 3);
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(1, 3));
});

it('loses nothing when the storage is full just as a new log begins', async () => {
  const before = await makeDisk((disk) => openTab(disk));
  const add = async (disk: Disk, ids: string[], logPages = 1) => {
    const run = await openTab(disk);
    await run(`PRAGMA journal_size_limit = ${logPages}`);
    const added = [];
    for (const id of ids) {
      const isAdded = await run(`BEGIN IMMEDIATE; INSERT INTO patients VALUES ('${id}', 2, ''); COMMIT`).then(
        () => true,
        () => false,
      );
      if (isAdded) added.push([id]);
      // Only the first id meets the lack of room and the given log limit. The later ones have
      // room, and a limit of 1000 pages.
      disk.room = Number.POSITIVE_INFINITY;
      await run('PRAGMA journal_size_limit = 1000');
    }
    return added;
  };
  // The former log has been moved to the database by then.
  await add(before, ['x', 'y'], 1000);
  await rest();
  const undisturbed = before.copy();
  await add(undisturbed, ['a'], 1000);
  // What one save adds while its log simply goes on. The rounds start 32 bytes short of that and
  // end with 128 bytes more.
  const needed = undisturbed.used - before.used;
  for (let spare = -32; spare <= 128; spare += 32) {
    const disk = before.copy();
    disk.room = disk.used + needed + spare;
    const added = await add(disk, ['a', 'b', 'c']);
    const run = await openTab(disk.copy());
    expect(await run("SELECT id FROM patients WHERE id IN ('a', 'b', 'c')"), `${spare} bytes`).toEqual(added);
    // At most one of the three saves may fail.
    expect(added.length).toBeGreaterThan(1);
  }
});

it('loses no later save when the disk fails just as a new log begins', async () => {
  for (let failing = 1; failing <= 4; failing++) {
    const disk = new Disk();
    let flushesLeft = Number.POSITIVE_INFINITY;
    const openFile = (name: string) => {
      const file = disk.open(name);
      const flush = () => {
        flushesLeft -= 1;
        // This happens once: infinity minus one stays infinite until the count is set, and
        // afterwards it goes on below zero. With 3, two flushes pass, the third throws, and later
        // ones pass again. All files share the count.
        if (flushesLeft === 0) throw new Error('The disk fails');
        file.flush();
      };
      return { ...file, flush };
    };
    const run = await openEngine(openFile, { driver, locks: stubTabs() });
    await run('PRAGMA synchronous = FULL; CREATE TABLE patients (id INTEGER PRIMARY KEY)');
    await run('PRAGMA journal_size_limit = 1');
    flushesLeft = failing;
    await run('BEGIN IMMEDIATE; INSERT INTO patients VALUES (1); COMMIT').catch(() => run('ROLLBACK').catch(() => {}));
    await run('PRAGMA journal_size_limit = 1000; BEGIN IMMEDIATE; INSERT INTO patients VALUES (2); COMMIT');
    // The first row may be there or not, depending on the flush that failed. The second was
    // committed, so it must be.
    const found = await (await openTab(disk.copy()))('SELECT max(id) FROM patients');
    expect(found, `flush ${failing}`).toEqual([[2]]);
  }
});

it('never goes on with the end of a long save whose beginning a power cut has taken', async () => {
  const disk = new Disk();
  const first = await openTab(disk);
  await first('PRAGMA page_size = 512; PRAGMA journal_size_limit = 1000; CREATE TABLE patients (note TEXT)');
  const log = ['clinic.db-wa0', 'clinic.db-wa1'].map((name) => disk.open(name)).find((file) => file.getSize() > 32);
  // The long save is appended from here on.
  const at = log?.getSize() ?? 0;
  await first(`BEGIN IMMEDIATE;
    WITH RECURSIVE row(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM row WHERE n < 300)
      INSERT INTO patients SELECT hex(randomblob(200)) FROM row;
    COMMIT`);
  // The save holds 300 notes of 400 digits, over 120,000 bytes, so these zeros wipe out its
  // beginning and leave its end.
  log?.write(new Uint8Array(4096), { at });
  const run = await openTab(disk);
  await run('PRAGMA journal_size_limit = 1000');
  // Each save ends 32 bytes further on in a page.
  for (let saves = 1; saves <= 512 / 32 + 2; saves++) {
    await run("BEGIN IMMEDIATE; INSERT INTO patients VALUES ('x'); COMMIT");
    expect(await run('SELECT count(*) FROM patients')).toEqual([[saves]]);
  }
  expect(await run('PRAGMA integrity_check')).toEqual([['ok']]);
});

it('has another worker move the log to the database, until it is told to end', async () => {
  const disk = await makeDisk((disk) => openTab(disk));
  const run = await openTab(disk, stubTabs());
  const worker = { setTimeout: () => 0, postMessage: vi.fn(), close: vi.fn(), onmessage: (_: { data: string }) => {} };
  vi.stubGlobal('self', worker);
  const source = readFileSync(new URL('./checkpointWorker.js', import.meta.url), 'utf8');
  const file = join(folder, 'checkpointWorker.mjs');
  writeFileSync(file, source.replace('OPFSWriteAheadVFS.js', 'storage.mjs'));
  await import(/* @vite-ignore */ pathToFileURL(file).href);
  worker.onmessage({ data: 'clinic.db' });
  // Until the worker is ready, its handler takes a message for a database name, so `end` must not
  // come earlier.
  await vi.waitFor(() => expect(worker.postMessage).toHaveBeenCalled());

  // The writing connection makes no checkpoints itself now, which leaves them to the worker.
  await run('PRAGMA journal_size_limit = 20; PRAGMA wal_autocheckpoint = 0');
  const saves = [1];
  const pages: number[] = [];
  while (saves.length < 7) {
    await save(run, saves.length + 1);
    saves.push(saves.length + 1);
    await rest();
    // Counts such as 10, 20, 5 differ from their sorted order, which shows that the log became
    // shorter in between.
    pages.push(Number((await run('PRAGMA wal_checkpoint(noop)'))[0]?.[0]));
  }
  // If nobody moved the log, it would get longer with each save.
  expect(pages).not.toEqual(pages.toSorted((a, b) => a - b));
  worker.onmessage({ data: 'end' });
  await vi.waitFor(() => expect(worker.close).toHaveBeenCalled());
  // With the worker gone, the connection makes its own checkpoints again.
  await run('PRAGMA wal_autocheckpoint = 1');
  await save(run, 8);
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(...saves, 8));
});
