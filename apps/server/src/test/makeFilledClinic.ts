/*
 * Fills one clinic with a row for each synced table, so that tests can go through the tables
 * without knowing their columns. The values come from `sample`, which reads a column's
 * description, and references are filled from a map of ids drawn beforehand. A few tables are left
 * out of that loop, because their rows come from `makeClinic` or from changes applied afterwards.
 * All of it is written in one transaction, and `idOf` then tells which row stands for a table.
 */
import { randomUUID } from 'node:crypto';
import { Constants } from '@quorvelane/domain/enums';
import { type Column, describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { applyChange } from '../sync/applyChange.ts';
import type { TestServer } from './startTestServer.ts';

const NOW = '2026-03-01T09:00:00.000Z';

const samples: Record<Column['kind'], [string | number, string | number]> = {
  text: ['a', 'b'],
  integer: [1, 2],
  real: [0.25, 0.5],
  boolean: [0, 1],
  list: ['[]', '["x"]'],
  record: ['{}', '{"x":1}'],
  document: ['{}', '{"x":1}'],
  instant: [NOW, '2026-03-01T10:00:00.000Z'],
  date: ['2026-03-01', '2026-03-02'],
  time: ['09:00:00', '10:00:00'],
};
/** One of two different values that the column can hold. */
export const sample = ({ kind, values }: Column, version: 0 | 1) => {
  const allowed = values && (Constants.public.Enums[values] as readonly string[]);
  if (!allowed) return samples[kind][version];
  // Version 1 takes the second allowed value. The remainder keeps the index in range if there is
  // just one: 1 % 1 = 0.
  const value = allowed[version % allowed.length] as string;
  return kind === 'list' ? JSON.stringify([value]) : value;
};

/**
 * The loop must skip these: the first two already have rows from `makeClinic`, and the others get
 * theirs after it.
 */
const MADE_OTHERWISE = [
  'organizations',
  'user_organization_associations',
  'permission_overrides',
  'resolved_permissions',
];

/** A clinic with a row in every table, each naming the others. */
export const makeFilledClinic = async (server: TestServer) => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], disabled: ['owner'], idle: [] });
  const { rows, store } = server.services;
  // Drawn before any row is written, so that a row can name one in a table that comes later in the
  // loop.
  const ids = new Map<string, string>(syncedTableNames.map((table) => [table, randomUUID()]));
  ids.set('organizations', organizationId).set('user_organization_associations', members.owner.memberId);
  store.transaction(() => {
    for (const table of syncedTableNames) {
      if (MADE_OTHERWISE.includes(table)) continue;
      const columns = Object.entries(describe(table).columns);
      const row = Object.fromEntries(
        columns.map(([name, column]) => [name, column.to ? (ids.get(column.to) ?? null) : sample(column, 0)]),
      );
      // The owner must be let in.
      const { userId } = table === 'user_bans' ? members.idle : members.owner;
      // `user_id` gets a real account in place of the random id or sample. The ban goes to the
      // idle member.
      const people = 'user_id' in row && table !== 'patient_profiles' ? { user_id: userId } : {};
      // One that could be sent as it is.
      const appointment = table === 'patient_appointments' ? { ends_at: null, canceled_at: null } : {};
      rows.write(table, { ...row, ...people, ...appointment, id: ids.get(table) as string });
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
    // This row was not written under the id drawn above, so the map takes over the id of the
    // owner's row that is found.
    ids.set(
      'resolved_permissions',
      rows.find('resolved_permissions', { user_id: members.owner.userId, organization_id: organizationId })[0]
        ?.id as string,
    );
  });
  return { members, organizationId, idOf: (table: TableName) => ids.get(table) as string };
};

export type FilledClinic = Awaited<ReturnType<typeof makeFilledClinic>>;
