/*
 * Checks that a server can carry on with the data of earlier builds, and that updateTables takes
 * its steps safely. The first test runs once for each stored folder: it puts the old database in
 * place of a new server's, restarts, then compares tables and rows and uses an old session to
 * change an old patient. The other tests run small steps of their own on databases in memory.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import Database from 'better-sqlite3';
import { describe, expect, it } from 'vitest';
import { makeDevice } from '../../test/makeDevice.ts';
import { startTestServer } from '../../test/startTestServer.ts';
import type { Step } from './steps.ts';
import { NEWER_DATA, updateTables } from './updateTables.ts';

/** Data folders that earlier builds have left (see keepFolder.ts), named after the last step that they had taken. */
const FOLDERS = join(import.meta.dirname, 'folders');

/** Columns in any order: those of the clinics' tables have none. */
const describeTables = (sqlite: Database.Database) =>
  sqlite
    .prepare<[], string>(`
      select printf('%s.%s %s %d %s %d', one.name, column.name, column.type, "notnull", dflt_value, pk)
      from sqlite_master as one, pragma_table_info(one.name) as column where one.type = 'table'
      union all select replace(replace(sql, char(10), ''), ' ', '') from sqlite_master where type = 'index' and sql <> ''
      order by 1
    `)
    .pluck()
    .all();

/**
 * The order matters: the folder test takes the session from position 1 and the patient from
 * position 2.
 */
const readKept = (sqlite: Database.Database) =>
  [
    'accounts',
    'sessions',
    'patient_profiles',
    'audit_log',
    'upload_queues',
    'outbox',
    "sync_operations where table_name = 'patient_profiles'",
  ].map((rows) => sqlite.prepare<[], Record<string, unknown>>(`select * from ${rows}`).all());

it.each(readdirSync(FOLDERS))('a server goes on with all that an earlier build has left: %s', async (name) => {
  const server = await startTestServer();
  const newTables = describeTables(server.services.store.sqlite);
  await server.pause();
  const file = join(server.dataDir, 'quorvelane.db');
  writeFileSync(file, gunzipSync(readFileSync(join(FOLDERS, name))));
  const earlier = new Database(file);
  const kept = readKept(earlier);
  earlier.close();
  // An empty table would make the comparison after the restart pass without showing anything.
  expect(kept.map((rows) => rows.length)).not.toContain(0);

  await server.restart();
  const { accounts, store } = server.services;
  // A step may add columns to these rows, as toMatchObject ignores extra properties. A lost or
  // additional row, or a changed value, still fails.
  expect(readKept(store.sqlite)).toMatchObject(kept);
  // What is missing here would be missing for everybody who has data: it needs a step of its own (see steps.ts).
  expect(describeTables(store.sqlite)).toEqual(newTables);

  const [[session], [patient]] = [kept[1] ?? [], kept[2] ?? []];
  const { user } = await accounts.continueSession(String(session?.id));
  const device = makeDevice(() => server.services, user.id);
  expect(device.send(['update', 'patient_profiles', String(patient?.id), { first_name: 'لين' }])).toEqual([]);
  await server.stop();
});

describe('the steps', () => {
  const open = () => new Database(':memory:');
  const addDoctors: Step = (sqlite) =>
    sqlite.exec(`
      create table doctors (id integer primary key, name text);
      create table visits (doctor integer not null references doctors (id) on delete cascade);
      insert into doctors values (1, 'ليان');
      insert into visits values (1);
    `);
  // Copies the rows before the old table goes. The visits refer to "doctors" by name, so after the
  // renaming they belong to the new table. With foreign keys on, the drop would delete the visits
  // by cascade.
  const requireNames: Step = (sqlite) =>
    sqlite.exec(`
      create table new_doctors (id integer primary key, name text not null);
      insert into new_doctors select * from doctors;
      drop table doctors;
      alter table new_doctors rename to doctors;
    `);
  // A visit shows up only together with its doctor, so the loss of either row empties the result.
  const read = (sqlite: Database.Database) =>
    sqlite.prepare('select name from visits join doctors on doctors.id = doctor').pluck().all();

  it('are taken once, and may replace a table without losing what refers to it', () => {
    const sqlite = open();
    updateTables(sqlite, [addDoctors]);
    // `user_version` is 1 here, so the walk starts at index 1 and takes only requireNames. The
    // third call finds 2 and no step there; taking addDoctors again would throw, since its tables
    // exist.
    updateTables(sqlite, [addDoctors, requireNames]);
    updateTables(sqlite, [addDoctors, requireNames]);
    expect(read(sqlite)).toEqual(['ليان']);
    sqlite.exec('delete from doctors');
    expect(read(sqlite)).toEqual([]);
  });

  it('leave nothing half done', () => {
    const sqlite = open();
    // Fails after it has replaced one table and emptied the other, so that the rollback has both
    // to restore.
    const fail: Step = () => {
      requireNames(sqlite);
      sqlite.exec('delete from visits');
      throw new Error('The disk is full');
    };
    expect(() => updateTables(sqlite, [addDoctors, fail])).toThrow('The disk is full');
    expect(read(sqlite)).toEqual(['ليان']);
    // The number is still 1 after the failure, so the step at index 1 is taken now. A leftover
    // new_doctors would make its `create table` fail.
    updateTables(sqlite, [addDoctors, requireNames]);
    expect(read(sqlite)).toEqual(['ليان']);
  });

  it('are not undone by an older version, which refuses the data', () => {
    const sqlite = open();
    updateTables(sqlite, [addDoctors, requireNames]);
    // Two steps were taken and this list has one: 2 > 1 throws before anything is written.
    expect(() => updateTables(sqlite, [addDoctors])).toThrow(expect.objectContaining({ code: NEWER_DATA }));
  });
});
