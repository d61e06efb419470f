import { randomUUID } from 'node:crypto';
import { Constants } from '@quorvelane/domain/enums';
import { type Column, describe as describeTable, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { AnyRow } from '../store/anyRow.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { applyChange } from './applyChange.ts';

const NOW = '2026-03-01T09:00:00.000Z';

const samples: Record<Column['kind'], [string | number, string | number]> = {
  text: ['a', 'b'],
  integer: [1, 2],
  real: [1.5, 2.5],
  boolean: [0, 1],
  list: ['[]', '["x"]'],
  record: ['{}', '{"x":1}'],
  document: ['{}', '{"x":1}'],
  instant: [NOW, '2026-03-01T10:00:00.000Z'],
  date: ['2026-03-01', '2026-03-02'],
  time: ['09:00:00', '10:00:00'],
};
const sample = ({ kind, values }: Column, version: 0 | 1) => {
  const allowed = values && (Constants.public.Enums[values] as readonly string[]);
  if (!allowed) return samples[kind][version];
  const value = allowed[version % allowed.length] as string;
  return kind === 'list' ? JSON.stringify([value]) : value;
};

let server: TestServer;
let clinic: Awaited<ReturnType<typeof makeFilledClinic>>;
let other: Awaited<ReturnType<typeof makeFilledClinic>>;

const MADE_OTHERWISE = [
  'organizations',
  'user_organization_associations',
  'permission_overrides',
  'resolved_permissions',
];

/** A clinic with a row in every table, each naming the others. */
const makeFilledClinic = async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], disabled: ['owner'], idle: [] });
  const { rows, store } = server.services;
  const ids = new Map<string, string>(syncedTableNames.map((table) => [table, randomUUID()]));
  ids.set('organizations', organizationId).set('user_organization_associations', members.owner.memberId);
  store.transaction(() => {
    for (const table of syncedTableNames) {
      if (MADE_OTHERWISE.includes(table)) continue;
      const columns = Object.entries(describeTable(table).columns);
      const row = Object.fromEntries(
        columns.map(([name, column]) => [name, column.to ? (ids.get(column.to) ?? null) : sample(column, 0)]),
      );
      const people = 'user_id' in row && table !== 'patient_profiles' ? { user_id: members.owner.userId } : {};
      rows.write(table, { ...row, ...people, id: ids.get(table) as string });
    }
    const disabled = rows.read('user_organization_associations', members.disabled.memberId);
    applyChange(server.services, null, {
      table: 'user_organization_associations',
      id: members.disabled.memberId,
      row: { ...disabled, disabled_at: NOW },
    });
    const override = { organization_id: organizationId, user_id: members.idle.userId, on: 'labs', action: 'view' };
    applyChange(server.services, null, {
      table: 'permission_overrides',
      id: ids.get('permission_overrides') as string,
      row: { ...override, effect: 'allow', created_at: NOW, updated_at: NOW },
    });
    ids.set(
      'resolved_permissions',
      rows.find('resolved_permissions', { user_id: members.owner.userId, organization_id: organizationId })[0]
        ?.id as string,
    );
  });
  return { members, organizationId, idOf: (table: TableName) => ids.get(table) as string };
};

beforeAll(async () => {
  server = await startTestServer();
  clinic = await makeFilledClinic();
  other = await makeFilledClinic();
});
afterAll(() => server.stop());

const device = (userId: string) => makeDevice(() => server.services, userId);
const stored = (table: TableName, id: string) => server.services.rows.read(table, id) as AnyRow | undefined;

/** A change of an ordinary column. */
const changeOf = (table: TableName) => {
  const columns = Object.entries(describeTable(table).columns).filter(
    ([name, { to }]) => !to && !['user_id', 'owner_user_id', 'kind', 'type', 'status', 'starts_at'].includes(name),
  );
  const [name, column] = (columns.find(([, { kind, values }]) => kind === 'text' && !values) ?? columns[0]) as [
    string,
    Column,
  ];
  return { [name]: sample(column, 1) };
};

describe.each(syncedTableNames)('%s', (table) => {
  const { columns, clinicBy } = describeTable(table);
  const isClinics = table === 'organizations' || clinicBy !== undefined;

  it('is closed to everybody without a right to the row', () => {
    const id = clinic.idOf(table);
    const before = stored(table, id);
    expect(before).toBeDefined();
    for (const [userId, code] of [
      [other.members.owner.userId, isClinics ? 'other_clinic' : 'forbidden'],
      [clinic.members.disabled.userId, 'forbidden'],
      [clinic.members.idle.userId, 'forbidden'],
    ] as const) {
      const { send } = device(userId);
      expect(send(['update', table, id, changeOf(table)])).toMatchObject([{ code }]);
      expect(send(['delete', table, id])).toMatchObject([{ code }]);
      const another = randomUUID();
      const { id: _, ...values } = { ...(before as AnyRow), ...changeOf(table) };
      send(['insert', table, another, values]);
      expect(stored(table, another)).toBeUndefined();
    }
    expect(stored(table, id)).toEqual(before);
  });

  it('takes no value that a column can not hold, and no unknown column', () => {
    const { send } = device(clinic.members.owner.userId);
    const id = clinic.idOf(table);
    const before = stored(table, id);
    for (const [name, { kind }] of Object.entries(columns)) {
      const wrong = kind === 'text' ? 12 : 'not a value';
      expect(send(['update', table, id, { [name]: wrong }])).toMatchObject([{ code: 'bad_value' }]);
    }
    expect(send(['update', table, id, { no_such_column: 1 }])).toMatchObject([{ code: 'bad_value' }]);
    expect(stored(table, id)).toEqual(before);
  });

  it('names no row of another clinic', () => {
    const { send } = device(clinic.members.owner.userId);
    const id = clinic.idOf(table);
    const before = stored(table, id);
    for (const [name, { to }] of Object.entries(columns)) {
      if (!to || !(to === 'organizations' || describeTable(to as TableName).clinicBy)) continue;
      const refused = send(['update', table, id, { [name]: other.idOf(to as TableName) }]);
      expect(refused, name).toHaveLength(1);
      expect(['other_clinic', 'forbidden'], name).toContain(refused[0]?.code);
    }
    expect(stored(table, id)).toEqual(before);
  });
});
