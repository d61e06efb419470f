/*
 * Seeds a demonstration clinic in a temporary folder and checks the audit history made up for it:
 * its order and span, its agreement with the real rows, and the kinds of writes it holds. Seeding
 * happens once while the module loads, and the tests share the `history` read then. The last test
 * empties the log and changes a patient, so it has to stay behind those that compare the history
 * with the rows.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { AuditMetadataV2, AuditValues } from '@quorvelane/domain/auditEntries';
import { describe as describeTable, type TableName } from '@quorvelane/domain/tables';
import { fromStored } from '@quorvelane/domain/upload';
import { afterAll, expect, it, vi } from 'vitest';
import type { AuditRecord } from '../audit/auditLog.ts';
import { makeServices } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { DEMO_CLINIC, seedDemoClinic } from './demoClinic.ts';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-history-'));
const services = makeServices(folder, () => 'http://localhost');
const { store, rows, accounts } = services;
// The database is closed before its folder is removed.
afterAll(() => {
  store.close();
  rmSync(folder, { recursive: true });
});
// Somebody who booked within the last hour and a half has cancelled since.
const now = new Date('2026-12-28T15:27:00Z');
// Only `Date` is faked. Timers keep running, so awaited work in the seeding can't get stuck on a
// stopped clock.
vi.useFakeTimers({ now, toFake: ['Date'] });
afterAll(() => void vi.useRealTimers());
await seedDemoClinic(services, { password: 'first-password', now });

type Entry = Omit<AuditRecord, 'metadata'> & { metadata: Required<AuditMetadataV2> };
/**
 * The order of the ids is the order of writing, which the tests below compare with the order of
 * time. The metadata is stored as JSON text and parsed here.
 */
const readHistory = () =>
  (store.sqlite.prepare('select * from audit_log order by id').all() as AuditRecord[]).map(
    (record) => ({ ...record, metadata: JSON.parse(record.metadata) }) as Entry,
  );
const history = readHistory();
const ofClinic = history.filter(({ organization_id }) => organization_id === DEMO_CLINIC);

it('tells of sixty days in the order of their time', () => {
  const times = history.map(({ created_at }) => created_at);
  // ISO times sort as text in the order of time, so comparing with a sorted copy is enough.
  expect(times).toEqual([...times].sort());
  // The first ten characters are the day. Not every one of the sixty days needs an entry, but more
  // than 45 do.
  expect(new Set(times.map((time) => time.slice(0, 10))).size).toBeGreaterThan(45);
  const people = new Set(ofClinic.map(({ performed_by_user_name }) => performed_by_user_name));
  expect([...people].sort()).toEqual(['رنا الحلبي', 'سامر عيد', 'سلمى الرفاعي', 'فادي خوري', 'هدى منصور']);
});

// Replays the history row by row: each change must start from the values that the one before left,
// and the last state must match the database. Mismatches are collected, so a failure shows all of
// them at once.
it('leads from change to change to the rows as they are', () => {
  const states = new Map<string, { table: string; values?: AuditValues }>();
  const breaks: string[] = [];
  for (const { table_name: table, operation, metadata } of history) {
    const { snapshot, diff = {} } = metadata;
    const id = String(snapshot.id);
    const known = states.get(id)?.values;
    for (const [column, { before }] of Object.entries(diff)) {
      // A row met for the first time has no known values, so its first `before` isn't checked.
      if (known && known[column] !== before) breaks.push(`${table}.${column}: ${known[column]}, then ${before}`);
    }
    if (operation === 'INSERT' && known) breaks.push(`${table} is added twice`);
    // A deleted row stays in the map without values. So it may be added again, and the loop below
    // still checks that it is gone.
    states.set(id, { table, values: operation === 'DELETE' ? undefined : snapshot });
  }
  for (const [id, { table, values }] of states) {
    const row = rows.read(table as TableName, id) as AnyRow | undefined;
    // Row and values must both be there or both be missing. If only one is, that is a break; in
    // either case there are no columns to compare.
    if (!row || !values) {
      if (row || values) breaks.push(`${table} is ${row ? 'there' : 'gone'}`);
      continue;
    }
    for (const [name, column] of Object.entries(describeTable(table as TableName).columns)) {
      // Stored values are first brought into the form that snapshots use. Comparing them as JSON
      // lets lists and objects match by content.
      const isSame = JSON.stringify(values[name]) === JSON.stringify(fromStored(column, row[name] ?? null));
      // Columns that the snapshot doesn't mention are passed over.
      if (name in values && !isSame) breaks.push(`${table}.${name} ends as ${values[name]}, but is ${row[name]}`);
    }
  }
  expect(breaks).toEqual([]);
});

/** How many rows of each table were added, changed or deleted in each write. */
const summaries = new Map<string, Record<string, number>>();
// A payment split in two, written in one batch, becomes one `INSERT payment_groups` and two
// `INSERT transactions`.
for (const { batch_id, operation, table_name } of ofClinic) {
  const summary = summaries.get(batch_id) ?? {};
  const what = `${operation} ${table_name}`;
  summary[what] = (summary[what] ?? 0) + 1;
  summaries.set(batch_id, summary);
}

it.each([
  [{ 'INSERT patient_profiles': 40, 'INSERT patient_phone_numbers': 40 }],
  [{ 'INSERT payment_groups': 1, 'INSERT transactions': 3 }],
  [{ 'DELETE payment_groups': 1, 'DELETE transactions': 3 }],
  [{ 'INSERT payment_groups': 1, 'INSERT transactions': 2 }],
  [{ 'INSERT permission_overrides': expect.any(Number) }],
])('has a write with %j', (summary) => {
  // One matching write is enough, and it may touch further tables; the counts that are named must
  // match exactly.
  expect([...summaries.values()]).toContainEqual(expect.objectContaining(summary));
});

it.each<[table: string, ...columns: string[]]>([
  ['treatment_type_organization_customizations', 'amount'],
  ['patient_appointments', 'starts_at', 'ends_at', 'assigned_chair_id'],
  ['patient_appointments', 'status', 'canceled_at'],
  ['patient_profiles', 'note'],
  ['patient_profiles', 'archived_at'],
])('has a change of %s: %s', (table, ...columns) => {
  const changes = ofClinic.filter(({ table_name, operation }) => table_name === table && operation === 'UPDATE');
  // Sorted and joined, a cancellation reads `canceled_at,status`. An update that changed a further
  // column gives another text and doesn't count.
  const changed = changes.map(({ metadata }) => Object.keys(metadata.diff).sort().join());
  expect(changed).toContain(columns.sort().join());
});

it('is made up once, and placed before changes that were really recorded', async () => {
  // The mark from the first seeding is still there, so the number of entries must stay the same.
  await seedDemoClinic(services, {});
  expect(readHistory()).toHaveLength(history.length);

  // The mark has to go along with the log; otherwise the next seeding would take the history as
  // told already.
  store.sqlite.exec(`delete from audit_log; delete from server_values where name = 'demo_history'`);
  const owner = accounts.findAccount({ email: 'owner@demo.quorvelane.test' })?.id ?? '';
  const [patient] = rows.find('patient_profiles', { organization_id: DEMO_CLINIC });
  const device = makeDevice(() => services, owner);
  // With the log empty, this change is the recorded history that the made-up one must end before.
  expect(device.send(['update', 'patient_profiles', patient?.id ?? '', { note: 'كتبته بنفسي' }])).toEqual([]);
  await seedDemoClinic(services, {});
  const entries = readHistory();
  expect(entries.length).toBeGreaterThan(1000);
  // The recorded change must come last although it was written first: `tellHistory` moves its id
  // behind the made-up entries.
  expect(entries.at(-1)?.metadata.diff).toMatchObject({ note: { after: 'كتبته بنفسي' } });
  // Moved, not copied: the note may appear only once.
  expect(entries.filter(({ metadata }) => metadata.diff?.note?.after === 'كتبته بنفسي')).toHaveLength(1);
});
