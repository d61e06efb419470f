/*
 * Puts the same three tests to each synced table: a change by somebody without a right to the row,
 * a value its column cannot hold, and a reference across two clinics must all leave the stored
 * rows as they were. Both filled clinics live on one server and are shared by the tests, so a
 * change that slipped through would also spoil later ones. Writes go through a test device, and
 * the outcome is read straight from the server's rows. The last cases send malformed uploads
 * through the client call and check that the next transaction still gets in.
 */
import { randomUUID } from 'node:crypto';
import { type Column, describe as describeTable, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { isWrittenByMembers } from '../rights/writeRights.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { type FilledClinic, makeFilledClinic, sample } from '../test/makeFilledClinic.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
let clinic: FilledClinic;
let other: FilledClinic;

beforeAll(async () => {
  server = await startTestServer();
  clinic = await makeFilledClinic(server);
  other = await makeFilledClinic(server);
});
afterAll(() => server.stop());

const device = (userId: string) => makeDevice(() => server.services, userId);
const stored = (table: TableName, id: string) => server.services.rows.read(table, id) as AnyRow | undefined;

/** A change of an ordinary column. */
const changeOf = (table: TableName) => {
  // References and the named columns are left out, so that the change touches plain data and not
  // ownership, kind or state.
  const columns = Object.entries(describeTable(table).columns).filter(
    ([name, { to }]) => !to && !['user_id', 'owner_user_id', 'kind', 'type', 'status', 'starts_at'].includes(name),
  );
  // Free text comes first, and otherwise the first column that is left. A table with no such
  // column would fail here, since there would be nothing to destructure.
  const [name, column] = (columns.find(([, { kind, values }]) => kind === 'text' && !values) ?? columns[0]) as [
    string,
    Column,
  ];
  return { [name]: sample(column, 1) };
};

describe.each(syncedTableNames)('%s', (table) => {
  const { columns, clinicBy } = describeTable(table);
  // What only the server writes is refused alike, whosever it is.
  const isClinics = clinicBy !== undefined && isWrittenByMembers(table);

  it('is closed to everybody without a right to the row', () => {
    const id = clinic.idOf(table);
    const before = stored(table, id);
    expect(before).toBeDefined();
    // The owner of the other clinic gets 'other_clinic' only where members write the table; the
    // two from this clinic itself get 'forbidden' everywhere.
    for (const [userId, code] of [
      [other.members.owner.userId, isClinics ? 'other_clinic' : 'forbidden'],
      [clinic.members.disabled.userId, 'forbidden'],
      [clinic.members.idle.userId, 'forbidden'],
    ] as const) {
      const { send } = device(userId);
      expect(send(['update', table, id, changeOf(table)])).toMatchObject([{ code }]);
      expect(send(['delete', table, id])).toMatchObject([{ code }]);
      // The insert copies the whole stored row under a new id, so it has every value such a row
      // needs. Its answer isn't compared, only that nothing was stored.
      const another = randomUUID();
      const { id: _, ...values } = { ...(before as AnyRow), ...changeOf(table) };
      send(['insert', table, another, values]);
      expect(stored(table, another)).toBeUndefined();
    }
    expect(stored(table, id)).toEqual(before);
  });

  it('takes no value that a column cannot hold, and no unknown column', () => {
    const { send } = device(clinic.members.owner.userId);
    const id = clinic.idOf(table);
    const before = stored(table, id);
    for (const [name, { kind }] of Object.entries(columns)) {
      // Each column is tried alone: text gets the number 12, and every other kind gets a string.
      const wrong = kind === 'text' ? 12 : 'not a value';
      expect(send(['update', table, id, { [name]: wrong }])).toMatchObject([{ code: 'bad_value' }]);
    }
    expect(send(['update', table, id, { no_such_column: 1 }])).toMatchObject([{ code: 'bad_value' }]);
    expect(stored(table, id)).toEqual(before);
  });

  it('names no row of another clinic, and takes none over', () => {
    const { send } = device(clinic.members.owner.userId);
    const [own, foreign] = [clinic.idOf(table), other.idOf(table)];
    const before = [stored(table, own), stored(table, foreign)];
    const { id: _, ...values } = before[0] as AnyRow;
    for (const [name, { to }] of Object.entries(columns)) {
      // Only references to a clinic, or to a table whose rows belong to one, can cross the border.
      // Tables without any skip to the last comparison.
      if (!to || !(to === 'organizations' || describeTable(to as TableName).clinicBy)) continue;
      const theirs = { [name]: other.idOf(to as TableName) };
      const added = randomUUID();
      // Four ways across: pointing an own row at theirs, adding one that does, pulling their row
      // over here, and adding a row under an id they already use.
      const refusals = [
        send(['update', table, own, theirs]),
        send(['insert', table, added, { ...values, ...theirs }]),
        send(['update', table, foreign, { [name]: clinic.idOf(to as TableName) }]),
        send(['insert', table, foreign, values]),
      ];
      for (const refused of refusals) {
        expect(refused, name).toHaveLength(1);
        expect(['other_clinic', 'forbidden'], name).toContain(refused[0]?.code);
      }
      expect(stored(table, added), name).toBeUndefined();
    }
    expect([stored(table, own), stored(table, foreign)]).toEqual(before);
  });
});

/**
 * This is well-formed JSON of 100,000 characters, so its depth alone is wrong.
 */
const nested = `${'['.repeat(50_000)}${']'.repeat(50_000)}`;

it.each([
  ['a table that nobody knows', 'unknown_table', { table_name: 'accounts' }],
  ['a table of the devices alone', 'unknown_table', { table_name: 'refused_changes' }],
  ['a number that JSON cannot say', 'bad_value', { value: { order_key: 12n } }],
  [
    'a list that is nested too deep',
    'bad_value',
    { table_name: 'user_organization_associations', value: { roles: nested } },
  ],
  ['a text of a million letters', 'bad_value', { value: { name: 'x'.repeat(1_000_001) } }],
  ['an id without an end', 'bad_value', { id: 'x'.repeat(10_000) }],
])('refuses %s, and the queue behind it moves on', async (_, code, wrong) => {
  const { api } = clinic.members.owner;
  const next = randomUUID();
  const organization_id = clinic.organizationId;
  // The wrong part is spread over this later and replaces value as a whole, organization_id
  // included.
  const change = (id: string, client_change_id: number) => ({
    operation: 'insert' as const,
    table_name: 'chairs',
    id,
    row_id: id,
    value: { organization_id },
    client_change_id,
  });
  const client_db_id = randomUUID();
  const { result } = await api.sync.upload.mutate({
    transactions: [
      { id: 1, client_db_id, changes: [{ ...change(randomUUID(), 1), ...wrong }] },
      { id: 2, client_db_id, changes: [change(next, 2)] },
    ],
  });
  // Only change 1 may be refused; change 2 comes from the same client_db_id and must be stored.
  expect(result.refused).toMatchObject([{ client_change_ids: [1], code }]);
  expect(stored('chairs', next)).toMatchObject({ organization_id });
});
