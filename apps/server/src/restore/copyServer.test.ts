/*
 * Copies the data of a running test server with copyServer, and starts further servers on the copy
 * to see that it is usable. The source server is shared, so rows, photos and backups of one test
 * are still there in the next, while the disk that takes the copy is new for each test. The cases
 * go from a first copy and its update through a lost backup file and failed copies to targets that
 * must be refused.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeEach, expect, it } from 'vitest';
import { makeBackup } from '../backups/makeBackup.ts';
import { provideFile } from '../backups/provideFile.ts';
import { tidyBackups } from '../backups/tidyBackups.ts';
import { claimFolder } from '../claimFolder.ts';
import { fileKey } from '../objects/fileKey.ts';
import { startServer } from '../startServer.ts';
import { publicly } from '../test/fetchPublicly.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { copyServer } from './copyServer.ts';
import { serverStarts } from './serverStarts.ts';

const server = await startTestServer();
const { organizationId } = await server.makeClinic({ rana: ['owner'] });
/**
 * Serves only as the owner of a data folder that no copy may overwrite.
 */
const other = await startTestServer();
afterAll(async () => {
  await server.stop();
  await other.stop();
});

let disk: string;
let copy: string;
beforeEach(() => {
  disk = mkdtempSync(join(tmpdir(), 'disk-'));
  // Only named, not created: copyServer makes this folder itself, but needs the one above it to
  // exist.
  copy = join(disk, 'copy');
});
afterEach(() => rmSync(disk, { recursive: true }));

const { rows, store, objects } = server.services;
const own = { organization_id: organizationId, owner_user_id: null };
const addPhoto = async (id: string) => {
  store.transaction(() => rows.write('files', { id, ...own }));
  await objects.put({ id, ...own }, Buffer.from(`photo ${id}`), 'image/jpeg');
};
const addPatient = (id: string) =>
  store.transaction(() => rows.write('patient_profiles', { id, organization_id: organizationId, first_name: id }));
const copyClinic = () =>
  makeBackup(server.services, { organizationId, destination: 'supabase_storage', trigger: 'automatic' });
const filesIn = (folder: string) =>
  readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
const namesIn = (folder: string) => filesIn(folder).map(({ name }) => name);

it('makes a folder with which a server goes on, and brings it up to date', async () => {
  addPatient('before');
  await addPhoto('kept');
  await addPhoto('deleted');
  const outdated = await copyClinic();
  writeFileSync(join(server.dataDir, 'rates.json'), '{}');
  // Two photos and the clinic's backup. The database and rates.json are copied too, but not
  // counted.
  expect(await copyServer(server.dataDir, copy)).toEqual({ files: 3, newFiles: 3 });

  // What leaves the source here, a photo and a backup, must leave the copy as well when it is
  // brought up to date.
  store.transaction(() => rows.remove('files', 'deleted'));
  await objects.tidy(new AbortController().signal);
  await addPhoto('new');
  addPatient('after');
  store.transaction(() => rows.remove('backup_records', outdated));
  await tidyBackups(server.services);
  const latest = await copyClinic();
  // Stand for files whose writing has begun but not ended; the exact list of names below shows
  // that they stay out of the copy.
  for (const folder of ['objects/whole', 'backups']) writeFileSync(join(server.dataDir, folder, 'begun.new'), '');
  // Of "kept", "new" and the latest backup, only the last two weren't in the copy yet.
  expect(await copyServer(server.dataDir, copy)).toEqual({ files: 3, newFiles: 2 });
  expect(namesIn(copy).sort()).toEqual([`${latest}.zip`, 'kept', 'new', 'quorvelane.db', 'rates.json'].sort());
  for (const { parentPath, name } of filesIn(copy)) {
    // Nobody but the owner may have rights to a file or its folder: 0o600 & 0o077 is 0, while
    // 0o644 would leave 0o044.
    expect([statSync(join(parentPath, name)).mode & 0o077, statSync(parentPath).mode & 0o077]).toEqual([0, 0]);
  }

  const next = await startServer({ dataDir: copy, port: 0, withoutRates: true, publicly });
  // Tidying on the new server must not take the copied backup for a leftover; provideFile then
  // still finds it.
  await tidyBackups(next.services);
  expect(await provideFile(next.services, organizationId, latest)).toBe(true);
  expect(next.services.rows.read('patient_profiles', 'after')).toBeDefined();
  expect(next.services.objects.find(fileKey({ id: 'new', ...own }))).toBeDefined();
  const copiedAt = serverStarts(next.services.store).copiedAt();
  expect(Date.now() - Date.parse(copiedAt ?? '')).toBeLessThan(60_000);
  await next.stop();
});

it("offers no clinic's own copy whose file was lost", async () => {
  const backupId = await copyClinic();
  await copyServer(server.dataDir, copy);
  rmSync(join(copy, 'backups'), { recursive: true });
  const next = await startServer({ dataDir: copy, port: 0, withoutRates: true, publicly });
  // Polled, since the record may be corrected only some time after the server has started.
  await expect.poll(() => next.services.rows.read('backup_records', backupId)?.download_available).toBe(0);
  await next.stop();
});

it('leaves the last copy as it was when the next one fails, and starts no server with half a copy', async () => {
  /** A folder in the place of the photo's copy. */
  const obstructed = async (id: string) => {
    await addPhoto(id);
    const place = join(copy, 'objects/whole', fileKey({ id, ...own }));
    // A folder that isn't empty stands where the photo's file belongs, so the copy fails on the
    // way.
    mkdirSync(join(place, 'in the way'), { recursive: true });
    await expect(copyServer(server.dataDir, copy)).rejects.toThrow();
    return place;
  };
  const place = await obstructed('first');
  // No copy was ever completed here, so claimFolder must refuse the folder. A later run that
  // succeeds lifts this.
  expect(() => claimFolder(copy)).toThrow('never finished');
  rmSync(place, { recursive: true });
  await copyServer(server.dataDir, copy);
  const database = join(copy, 'quorvelane.db');
  const last = readFileSync(database);
  await obstructed('second');
  // With a whole copy from before, a failed run leaves the database the same byte for byte, and
  // the folder can still be claimed.
  expect(readFileSync(database).equals(last)).toBe(true);
  expect(() => claimFolder(copy)).not.toThrow();
});

// The targets are functions because this table is built before beforeEach has set the disk.
it.each([
  ['its own folder', () => server.dataDir, 'lost together'],
  ['a folder in it', () => join(server.dataDir, 'copy'), 'lost together'],
  ['the folder of another server', () => other.dataDir, 'another folder'],
  ['a disk that is not there', () => join(disk, 'away', 'copy'), 'Is its disk connected'],
])('makes no copy in %s', async (_, target, reason) => {
  await expect(copyServer(server.dataDir, target())).rejects.toThrow(reason);
});
