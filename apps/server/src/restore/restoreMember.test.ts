/*
 * Sends rows to `restoreRows` on a running test server, as a device would after the copy was put
 * back, and checks the refused indexes and then what is stored. The server serves all tests, but
 * `makeClinic` gives each test new members, so that roles changed in one don't reach the next.
 * Stored memberships are dated hour 1, and whether a returned one is dated before or after that
 * decides if it counts.
 */
import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../test/startTestServer.ts';
import { restoreRows } from './restoreRows.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { rows, store } = server.services;

/**
 * The hour fills a single digit, so 0 to 9 are valid, and the strings sort as the times do.
 */
const at = (hour: number) => `2026-03-01T0${hour}:00:00.000Z`;
const roles = { rana: ['owner'], lina: ['doctor'], huda: ['assistant'] };

/** A clinic as the copy has it, and what a device knows of one of its members. */
const makeClinic = async () => {
  const { organizationId, members } = await server.makeClinic(roles);
  const memberships = rows.find('user_organization_associations', { organization_id: organizationId });
  store.transaction(() => {
    for (const row of memberships) rows.write('user_organization_associations', { ...row, updated_at: at(1) });
  });
  const returnLina = (sender: keyof typeof roles, news: object) => {
    // Read at the time of the call, so a second return builds on what the first one left. `news`
    // overrides the stored values.
    const { id, ...value } = { ...rows.read('user_organization_associations', members.lina.memberId), ...news };
    const kept = { table_name: 'user_organization_associations', id: members.lina.memberId, value };
    return restoreRows(server.services, members[sender].userId, [kept]);
  };
  return { organizationId, members, returnLina };
};

const doctor = { roles: '["doctor"]', disabled_at: null };
// The time is matched as some string, since `changeAgain` hands `setDisabledAs` only `true`, not
// the device's time.
it.each([
  ['takes out again who was taken out after the copy', 'rana', { disabled_at: at(2) }, [], expect.any(String)],
  ['lets nobody take out others who may not', 'huda', { disabled_at: at(2) }, [0], null],
] as const)('%s', async (_, sender, news, refused, disabled_at) => {
  const { members, returnLina } = await makeClinic();
  expect(returnLina(sender, { ...news, updated_at: at(2) })).toEqual(refused);
  const { userId, memberId } = members.lina;
  expect(rows.read('user_organization_associations', memberId)).toMatchObject({ ...doctor, disabled_at });
  // Checks both ways: whoever is disabled has no resolved permissions left, and whoever isn't
  // still has some.
  expect(rows.find('resolved_permissions', { user_id: userId }).length === 0).toBe(disabled_at !== null);
});

it('gives other roles again only by who may, and never an older state', async () => {
  const { members, returnLina } = await makeClinic();
  const read = () => rows.read('user_organization_associations', members.lina.memberId)?.roles;
  const news = { roles: '["assistant"]', updated_at: at(2) };
  expect([returnLina('huda', news), read()]).toEqual([[0], doctor.roles]);
  // Hour 0 is before the stored hour 1, so `changeAgain` is done before it looks at roles: nothing
  // is refused, and nothing changes.
  expect([returnLina('rana', { ...news, updated_at: at(0) }), read()]).toEqual([[], doctor.roles]);
  const admin = { roles: '["doctor","admin"]', updated_at: at(2) };
  expect([returnLina('rana', admin), read()]).toEqual([[], admin.roles]);
});

it('keeps the work of who joined after the copy, and lets them in only by an owner', async () => {
  const { organizationId, members } = await makeClinic();
  const clinic = { organization_id: organizationId };
  store.transaction(() => rows.write('patient_profiles', { id: 'layan', ...clinic, first_name: 'ليان' }));
  // The order of the keys gives the indexes: profile 0, membership 1, treatment 2, payment 3.
  const kept = Object.entries({
    user_profiles: { user_id: 'lost', first_name: 'سلمى' },
    user_organization_associations: { ...clinic, user_id: 'lost', roles: '["owner"]', joined_using_invite_id: 'lost' },
    treatments: { patient_profile_id: 'layan', assigned_organization_member_id: 'new', amount: 50, currency: 'USD' },
    transactions: {
      ...{ ...clinic, patient_profile_id: 'layan', treatment_id: 'new', created_by_member_id: 'new' },
      ...{ kind: 'paid_by_patient_to_organization', amount: 50, currency: 'USD', paid_at: at(2) },
    },
  }).map(([table_name, value]) => ({ table_name, id: 'new', value: { ...value, updated_at: at(2) } }));
  const other = await server.makeClinic({ sami: ['owner'] });
  expect(restoreRows(server.services, other.members.sami.userId, kept)).toEqual([0, 1, 2, 3]);

  // The name is taken once it is known whose colleague that was: the device sends it again.
  expect(restoreRows(server.services, members.lina.userId, kept)).toContain(0);
  expect(restoreRows(server.services, members.rana.userId, kept)).toEqual([]);
  expect(rows.read('transactions', 'new')).toMatchObject({ amount: 50, treatment_id: 'new' });
  expect(rows.read('user_profiles', 'new')?.first_name).toBe('سلمى');
  // The device sent no `disabled_at`, so `addFormerMember` sets the present time. The returned
  // owner role therefore opens nothing.
  expect(rows.read('user_organization_associations', 'new')?.disabled_at).toBeTruthy();
  expect(rows.find('resolved_permissions', { user_id: 'lost' })).toEqual([]);
});
