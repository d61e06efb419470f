import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import type { Disk } from '../fixtures/Disk';
import { type Driver, openEngine } from '../fixtures/openEngine';
import { stubTabs } from '../fixtures/stubTabs';
import { makeDisk, save, stored, testStorage, whole } from '../fixtures/testStorage';
import { buildStorage } from './buildStorage.mjs';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-storage-'));
let driver: Driver;
beforeAll(async () => {
  const file = join(folder, 'storage.mjs');
  writeFileSync(file, await buildStorage());
  driver = (await import(/* @vite-ignore */ pathToFileURL(file).href)).OPFSWriteAheadVFS;
});
afterAll(() => rmSync(folder, { recursive: true }));

const openTab = async (disk: Disk, locks = stubTabs()) => {
  const run = await openEngine((name) => disk.open(name), { driver, locks });
  // So small that the engine stores parts of a save before its end, and reads them again.
  await run('PRAGMA synchronous = FULL; PRAGMA cache_size = 10; PRAGMA journal_size_limit = 40');
  return run;
};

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
    const [writer, reader] = number % 2 ? tabs : [tabs[1], tabs[0]];
    await save(writer, number);
    saves.push(number);
    await vi.waitFor(async () => expect(await stored(reader)).toEqual(whole(...saves)));
  }
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(...saves));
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
  const needed = undisturbed.used - before.used;
  for (let spare = -32; spare <= 128; spare += 32) {
    const disk = before.copy();
    disk.room = disk.used + needed + spare;
    const added = await add(disk, ['a', 'b', 'c']);
    const run = await openTab(disk.copy());
    expect(await run("SELECT id FROM patients WHERE id IN ('a', 'b', 'c')"), `${spare} bytes`).toEqual(added);
    expect(added.length).toBeGreaterThan(1);
  }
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
  await vi.waitFor(() => expect(worker.postMessage).toHaveBeenCalled());

  await run('PRAGMA journal_size_limit = 20; PRAGMA wal_autocheckpoint = 0');
  const saves = [1];
  const pages: number[] = [];
  while (saves.length < 7) {
    await save(run, saves.length + 1);
    saves.push(saves.length + 1);
    await rest();
    pages.push(Number((await run('PRAGMA wal_checkpoint(noop)'))[0]?.[0]));
  }
  // If nobody moved the log, it would get longer with each save.
  expect(pages).not.toEqual(pages.toSorted((a, b) => a - b));
  worker.onmessage({ data: 'end' });
  await vi.waitFor(() => expect(worker.close).toHaveBeenCalled());
  await run('PRAGMA wal_autocheckpoint = 1');
  await save(run, 8);
  expect(await stored(await openTab(disk.copy()))).toEqual(whole(...saves, 8));
});
