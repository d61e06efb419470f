/*
 * Checks the deletion of a clinic against a second one that must stay untouched. Both are filled,
 * one person works in both, and all synced rows are noted beforehand. The deletion is then broken
 * off three times, finished, and the remaining rows and logged operations are compared with the
 * notes.
 */
import { randomUUID } from 'node:crypto';
import { type StoredRow, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { AnyRow } from '../../store/anyRow.ts';
import { clinicOf, type ReadRow } from '../../store/clinicOf.ts';
import { applyChange } from '../../sync/applyChange.ts';
import { makeFilledClinic } from '../../test/makeFilledClinic.ts';
import { startTestServer, type TestServer } from '../../test/startTestServer.ts';
import { emptyClinic } from './emptyClinic.ts';
import { removeClinic } from './removeClinic.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const allRows = () =>
  syncedTableNames.flatMap((table) =>
    server.services.rows.find(table, {}).map((row) => ({ table, row: row as unknown as AnyRow })),
  );
const keyOf = ({ table, row }: { table: TableName; row: AnyRow }) => `${table}/${row.id}`;

/**
 * Also counts operations whose bucket is gone or retired, so that leftovers show up even when no
 * name leads to the clinic any more.
 */
const operationsOf = (organizationId: string) =>
  server.services.store.sqlite
    .prepare<[string], number>(
      `select count(*) from sync_operations left join sync_buckets on sync_buckets.id = bucket_id
       where name is null or name like '%' || ? || '%' or name like 'retired%'`,
    )
    .pluck()
    .get(organizationId);

/** Ends the work at the first possibility after some rests. */
const endAfter = (rests: number) => {
  // With 20, twenty calls pass and the 21st throws; with 0, the first one does.
  let left = rests;
  const throwIfAborted = () => {
    left -= 1;
    if (left < 0) throw new Error('ended');
  };
  return { throwIfAborted } as AbortSignal;
};

it('deletes all rows of a clinic and none of others, also after interruptions', async () => {
  const gone = await makeFilledClinic(server);
  const kept = await makeFilledClinic(server);
  const { rows, store } = server.services;
  const { organizationId: id } = gone;
  // Somebody who works in both clinics: profile and hours lie with both.
  const both = { user_id: kept.members.owner.userId, organization_id: id, roles: '["doctor"]' };
  const row = both as StoredRow<'user_organization_associations'>;
  applyChange(server.services, null, { table: 'user_organization_associations', id: randomUUID(), row });
  store.transaction(() => {
    // Nobody may read a payment without money in it.
    rows.write('payment_groups', { id: randomUUID(), organization_id: id });
    // More rows than the longest run below has rests, so that it too is broken off midway.
    for (let index = 0; index < 300; index += 1) {
      rows.write('patient_profiles', { id: randomUUID(), organization_id: id, first_name: 'سلمى' });
    }
  });
  // Either test suffices: a row may name the clinic itself or belong to it through another row.
  const isOwn = ({ table, row: { id: _, ...columns }, row: whole }: ReturnType<typeof allRows>[number]) =>
    columns.organization_id === id || clinicOf(rows.read as ReadRow, table, whole) === id;
  // Sorted into own and others before the deletion, since `clinicOf` may need rows that are gone
  // afterwards.
  const before = allRows();
  const own = before.filter(isOwn);
  // Keeps the checks below from passing merely because there was little to delete.
  expect(own.length).toBeGreaterThan(300 + syncedTableNames.length / 2);

  // As on a slow machine, where each row takes a step of its own.
  let time = 0;
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += 1000));
  // Each run goes on with what the one before has left.
  for (const rests of [0, 20, 200]) {
    await expect(emptyClinic(server.services, id, endAfter(rests))).rejects.toThrow('ended');
    // The clinic's own row must outlast every interruption, or nobody could tell what to resume.
    expect(rows.read('organizations', id)).toBeDefined();
  }
  clock.mockRestore();
  await removeClinic(server.services, id, new AbortController().signal);

  const left = new Map(allRows().map((one) => [keyOf(one), one]));
  expect(own.filter((one) => left.has(keyOf(one))).map(keyOf)).toEqual([]);
  const others = before.filter((one) => !own.includes(one));
  // Compares whole rows, so a row of the other clinic that was changed fails as well as a missing
  // one.
  expect(others.map((one) => left.get(keyOf(one)))).toEqual(others);
  expect(operationsOf(id)).toBe(0);
  // Shows that the query does find operations, without which the zero above would prove nothing.
  expect(operationsOf(kept.organizationId)).toBeGreaterThan(0);
});
