/*
 * Runs bans end to end against one test server and one operator, both created before the first
 * test and shared by the rest. Tests therefore make their own clinics and people and look only at
 * those. Bans go through the API as an operator would place them, while outcomes are also read
 * straight from the server's rows and store. The cases go from the closing of clinics to sessions,
 * scheduled deletions, the history, and lastly who may ban whom.
 */
import type { PlatformRole } from '@quorvelane/domain/platformPermissions';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import { keepDeletions } from '../auth/deletion/keepDeletions.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { makeOperator } from '../test/makeOperator.ts';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { platformHistoryOf } from './platformHistory.ts';

let server: TestServer;
let operator: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  operator = await makeOperator(server);
});
afterAll(() => server.stop());

const note = 'بلاغ من زميل';
/**
 * The default for `by` is evaluated at each call, so it finds the operator that `beforeAll` has
 * assigned by then.
 */
const banUser = ({ userId }: TestPerson, by = operator) =>
  by.api.platform.users.ban.mutate({ userId, reason: 'payment_fraud', note });
const unbanUser = ({ userId }: TestPerson, by = operator) => by.api.platform.users.unban.mutate({ userId, note });
const banClinic = (organizationId: string) =>
  operator.api.platform.organizations.ban.mutate({ organizationId, reason: 'other', note });
const unbanClinic = (organizationId: string) =>
  operator.api.platform.organizations.unban.mutate({ organizationId, note });

/**
 * Each use also checks that two records agree: the active bans that the API reports, and
 * `banned_at` on the clinic's row, which follows from them. A test that only asks whether a clinic
 * is closed would thus fail if one changed without the other.
 */
const isClosed = async (organizationId: string) => {
  const { data } = await operator.api.platform.organizations.activeBans.query({ organizationIds: [organizationId] });
  const { rows } = server.services;
  expect(Boolean(rows.read('organizations', organizationId)?.banned_at)).toBe(data.length === 1);
  return data.length === 1;
};

describe('a clinic', () => {
  it('of two banned owners opens when both are free', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'], sami: ['owner', 'doctor'] });
    await banUser(members.rana);
    await banUser(members.sami);
    // Each owner's ban is a cause of its own. Lifting Rana's leaves Sami's in place, so the clinic
    // has to stay closed.
    await unbanUser(members.rana);
    expect(await isClosed(organizationId)).toBe(true);
    await unbanUser(members.sami);
    expect(await isClosed(organizationId)).toBe(false);
  });

  it('that is banned for itself stays so when its owner is free again', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    await banUser(members.rana);
    await banClinic(organizationId);
    // Two causes exist here, the owner and the clinic itself. Freeing the owner removes only the
    // first.
    await unbanUser(members.rana);
    expect(await isClosed(organizationId)).toBe(true);
    await unbanClinic(organizationId);
    expect(await isClosed(organizationId)).toBe(false);
  });

  it('can be opened for the others while an owner is banned', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'], sami: ['owner'] });
    await banUser(members.rana);
    // This lifts every cause of the clinic's closing, Rana's included, but leaves her own ban
    // alone. That is why her credentials are still refused below, and why her later unban finds no
    // clinic left to open.
    await unbanClinic(organizationId);
    expect(await isClosed(organizationId)).toBe(false);
    await expect(members.rana.api.powersync.credentials.mutate()).rejects.toThrow();
    await unbanUser(members.rana);
    expect(await isClosed(organizationId)).toBe(false);
  });

  it('stays open when a doctor of it is banned, or the operator who set it up', async () => {
    const reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'], lina: ['doctor'] });
    const made = { organization_id: organizationId, created_by: members.rana.userId, opened_at: '2026-01-01' };
    // The opening names Rana as the one it was made for and the reseller as the one who set it up.
    // Only the former may tie the clinic to a ban.
    clinicOpeningsOf(server.services.store).add({ ...made, onboarded_by: reseller.userId });
    await banUser(members.lina);
    await banUser(reseller);
    expect(await isClosed(organizationId)).toBe(false);
    await banUser(members.rana);
    expect(await isClosed(organizationId)).toBe(true);
  });
});

it('opens the sessions that a ban has ended once it is lifted, but none that ended for another reason', async () => {
  const { accounts } = server.services;
  const person = await server.makePerson({ password: 'a long password' });
  const ask = () => person.api.sessions.list.query();
  await banUser(person);
  await expect(ask()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
  // A device that was off for days has to hear of the ban, too.
  expect((await person.auth.refreshSession()).error).toBeNull();
  await expect(ask()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
  // A banned person is refused everything else tried here, but this call has to succeed.
  await person.api.powersync.bannedCredentials.mutate();
  await unbanUser(person);
  // The suspended session itself works again, without a new sign-in.
  expect(await ask()).toHaveLength(1);

  // A second session, signed out during the ban. Had lifting the ban revived it as well, the list
  // below would hold two sessions instead of one.
  const left = await accounts.startSession(accounts.requireAccount(person.userId), 'password');
  await banUser(person);
  await fetch(`${server.url}/auth/v1/logout?scope=local`, {
    method: 'POST',
    headers: { authorization: `Bearer ${left.access_token}` },
  });
  await unbanUser(person);
  expect(await ask()).toHaveLength(1);

  await banUser(person);
  // A password changed during the ban ends the suspended session for good, so the unban must not
  // bring it back.
  await accounts.setPassword(person.userId, 'another long password');
  await unbanUser(person);
  await expect(ask()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
});

it('puts off the deletion of an account until its owner can cancel it again', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const other = await server.makePerson();
  const { accounts, rows, store } = server.services;
  // Scheduling sets a day in the future, so the test moves it into the past to make both deletions
  // due at once.
  const setDay = store.sqlite.prepare('update account_deletions set scheduled_for = ? where account_id = ?');
  // Rana's day is the earlier one. Once the other account is gone, hers has had its turn and was
  // passed over, which a fixed wait could not show.
  for (const [{ userId }, day] of [[members.rana, '2026-01-01'] as const, [other, '2026-01-02'] as const]) {
    accountDeletionsOf(store).schedule(userId);
    setDay.run(day, userId);
  }
  await banUser(members.rana);
  const end = keepDeletions(server.services);
  // Whose turn comes later.
  await expect.poll(() => accounts.findAccount({ id: other.userId })).toBeUndefined();
  end();
  expect(rows.read('organizations', organizationId)).toBeDefined();

  await unbanUser(members.rana);
  const { account } = members.rana.api;
  // Her day had long passed, yet the full 30 days remain, because the unban schedules the deletion
  // anew. Cancelling then works since her session is open again.
  expect(await account.deletionStatus.query()).toMatchObject({ state: 'scheduled', daysRemaining: 30 });
  await account.cancelDeletion.mutate();
});

it('keeps who banned whom and why for the operators alone', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const { rana } = members;
  await banUser(rana);
  await unbanUser(rana);
  const { rows, store } = server.services;
  const told = { actor_id: operator.userId, target: rana.userId, details: { note, clinics: [organizationId] } };
  // The latest event comes first, and an unban has no reason of its own.
  expect(platformHistoryOf(store).about(rana.userId)).toMatchObject([
    { ...told, action: 'users.unban', reason: null },
    { ...told, action: 'users.ban', reason: 'payment_fraud' },
  ]);
  // Searches what is synced to devices for the text of the note, which must not occur in any
  // operation.
  const synced = store.sqlite.prepare('select count(*) from sync_operations where data like ?').pluck();
  expect(synced.get(`%${note}%`)).toBe(0);
  expect(rows.find('user_bans', { user_id: rana.userId })).toEqual([]);
});

/**
 * The override grants the right to ban whatever the roles include, so a refusal below cannot come
 * from its absence.
 */
const makeBanner = (roles: PlatformRole[]) =>
  makeOperator(server, { roles, overrides: [{ on: 'users', action: 'ban', effect: 'allow' }] });
const bansOf = ({ userId }: TestPerson) => server.services.rows.find('user_bans', { user_id: userId });

// `oneself` stands for the caller, who does not exist yet when this table is built. The last
// column is only a part of the message, as `toThrow` looks for a substring.
it.each<[string, PlatformRole[], PlatformRole[] | 'oneself', string]>([
  ['themselves', ['superadmin_owner'], 'oneself', 'لا يمكن لأحد أن يحظر حسابه الشخصي.'],
  ['an owner of the platform without being one', ['superadmin_support'], ['superadmin_owner'], 'أحد مالكي المنصّة'],
  ['an operator who may do more', ['superadmin_support'], ['superadmin_reseller'], 'صلاحيات لا يملكها حسابك'],
])('lets nobody ban or unban %s', async (_, roles, target, refusal) => {
  const caller = await makeBanner(roles);
  const other = target === 'oneself' ? caller : await makeOperator(server, { roles: target });
  // Nobody is banned at this point, so the unban has to be refused for who the target is, not for
  // what it would change.
  for (const call of [banUser, unbanUser]) await expect(call(other, caller)).rejects.toThrow(refusal);
  expect(bansOf(other)).toEqual([]);
});

// Equals pass because the target can do nothing that the caller can't. Owners of the platform pass
// earlier, before any permissions are compared.
it.each<[string, PlatformRole]>([
  ['an equal', 'superadmin_support'],
  ['another owner of the platform', 'superadmin_owner'],
])('lets an operator ban and unban %s', async (_, role) => {
  const [caller, other] = [await makeBanner([role]), await makeOperator(server, { roles: [role] })];
  await banUser(other, caller);
  expect(bansOf(other)).toHaveLength(1);
  await unbanUser(other, caller);
  expect(bansOf(other)).toEqual([]);
});
