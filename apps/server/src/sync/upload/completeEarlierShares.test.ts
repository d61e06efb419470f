/*
 * Plays through a clinic in which an assistant who may not edit the money of others' treatments
 * adds treatments beside an owner who may. Devices upload backdated treatments, some of which then
 * lose their shares in the store, and the completion runs over them. Expected are the shares that
 * the doctor had when chosen, except where somebody with the right may have left them empty. The
 * order of the steps matters, since the completion reads the history and runs only once.
 */
import { randomUUID } from 'node:crypto';
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, expect, it } from 'vitest';
import { makeDevice } from '../../test/makeDevice.ts';
import { startTestServer } from '../../test/startTestServer.ts';
import { applyChange } from '../applyChange.ts';
import { completeEarlierShares } from './completeEarlierShares.ts';

const server = await startTestServer();
afterAll(() => server.stop());

const PROFIT = 'assigned_organization_member_profit_share';
const EXPENSE = 'assigned_organization_member_expense_share';

it('gives treatments without shares those of their time, unless somebody may have meant it so', async () => {
  const { store, rows } = server.services;
  const { organizationId, members } = await server.makeClinic({
    owner: ['owner'],
    doctor: ['doctor'],
    other: ['doctor'],
    assistant: ['assistant'],
  });
  const deviceOf = (name: keyof typeof members) => makeDevice(() => server.services, members[name].userId);
  const [owner, assistant] = [deviceOf('owner'), deviceOf('assistant')];
  const denied = { organization_id: organizationId, user_id: members.assistant.userId, effect: 'deny' } as const;
  const row = { ...denied, on: 'non_own_treatments', action: 'edit_financials' } as const;
  applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
  const patient = randomUUID();
  owner.send(['insert', 'patient_profiles', patient, { organization_id: organizationId, first_name: 'سامر' }]);

  const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
  // The hours set `created_at`, by which the doctor's shares of that time are looked up. `values`
  // come after the default doctor and can replace it.
  const add = (device: typeof owner, hours: number, values: Partial<StoredRow<'treatments'>> = {}) => {
    const id = randomUUID();
    const row = { patient_profile_id: patient, assigned_organization_member_id: members.doctor.memberId, ...values };
    expect(device.send(['insert', 'treatments', id, { ...row, amount: null, created_at: hoursAgo(hours) }])).toEqual(
      [],
    );
    return id;
  };
  // Empties the shares in the store itself rather than through a device, so no member is told to
  // have done it.
  const withoutShares = (id: string) => {
    const row = rows.read('treatments', id) as StoredRow<'treatments'>;
    store.transaction(() => rows.write('treatments', { ...row, [PROFIT]: null, [EXPENSE]: null }));
    return id;
  };

  // Created first but without a doctor. The assistant chooses one below, so the time of that
  // choice counts, and it gets 0.6 rather than 0.4.
  const assigned = add(owner, 9.5, { assigned_organization_member_id: null });
  add(owner, 9, { [PROFIT]: 0.4, [EXPENSE]: 0.5 });
  const lacking = withoutShares(add(assistant, 8));
  const noted = withoutShares(add(assistant, 7));
  const repriced = withoutShares(add(assistant, 6));
  const byOwner = withoutShares(add(owner, 5));
  add(owner, 4, { [PROFIT]: 0.6 });
  const late = withoutShares(add(assistant, 3));
  const ofNewDoctor = withoutShares(add(assistant, 2, { assigned_organization_member_id: members.other.memberId }));
  const doctor = { assigned_organization_member_id: members.doctor.memberId };
  expect(assistant.send(['update', 'treatments', assigned, doctor])).toEqual([]);
  withoutShares(assigned);
  // Notes say nothing about shares, so `noted` is still completed. A new price comes from somebody
  // who could have set the shares, so `repriced` is passed over.
  const changes = owner.send(
    ['update', 'treatments', noted, { notes: 'حساسية' }],
    ['update', 'treatments', repriced, { amount: 50, currency: 'USD' }],
  );
  expect(changes).toEqual([]);

  // While this entry stands, the completion returns at once.
  store.sqlite.prepare("delete from server_values where name = 'earlier_shares'").run();
  const complete = () => store.transaction(() => completeEarlierShares(server.services));
  complete();
  const sharesOf = (id: string) => {
    const row = rows.read('treatments', id);
    return [row?.[PROFIT], row?.[EXPENSE]];
  };
  expect([lacking, noted, late, assigned].map(sharesOf)).toEqual([
    [0.4, 0.5],
    [0.4, 0.5],
    [0.6, null],
    [0.6, null],
  ]);
  // The owner priced or added the first two, and the other doctor had no earlier shares to take
  // over.
  expect([repriced, byOwner, ofNewDoctor].map(sharesOf)).toEqual(Array(3).fill([null, null]));

  // The owner reads of it in the history, and no name.
  const page = await members.owner.api.audit.timeline.query({ organizationId, cursor: null, limit: 9 });
  const told = page.rows.filter(({ metadata }) => JSON.stringify(metadata).includes('"after":0.4'));
  expect(told.map(({ performed_by_user_name }) => performed_by_user_name)).toEqual([null, null]);

  // The entry is set again by now, so a second run leaves the emptied shares alone.
  withoutShares(lacking);
  complete();
  expect(sharesOf(lacking)).toEqual([null, null]);
});
