/*
 * Tests who may change the roles and overrides of platform operators, what is refused, and how
 * operators and candidates are found. The tests go through the API clients of test people and then
 * read grants and history straight from the server's services, so a refusal is also checked for
 * leaving nothing behind. One server and one owner serve the whole run; the other people are made
 * anew in each test. The curried helpers setRoles, setOverride and clearOverride build a change
 * first and take caller and target later, which lets a table list them as data.
 */
import type { PlatformPermissionOverride, PlatformRole } from '@quorvelane/domain/platformPermissions';
import { TRPCClientError } from '@trpc/client';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { platformGrantsOf } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { makeOperator, showFactor } from '../../test/makeOperator.ts';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

let server: TestServer;
let owner: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  owner = await makeOperator(server);
});
afterAll(() => server.stop());

/**
 * Writes the name straight into the profile row, keeping its other columns. Without a profile it
 * does nothing, and the searches below would then miss that person.
 */
const name = ({ userId }: TestPerson, first_name: string, last_name: string) => {
  const { rows, store } = server.services;
  const [profile] = rows.find('user_profiles', { user_id: userId });
  if (profile) store.transaction(() => rows.write('user_profiles', { ...profile, first_name, last_name }));
};

/**
 * Somebody with a second factor but no role: the state in which a first role can be given.
 */
const makeGuardedPerson = async () => {
  const person = await server.makePerson();
  await showFactor(server, person);
  return person;
};

/**
 * Shaped like the roles and overrides in the answer of list, so that a test can spread it into an
 * expected row.
 */
const grantsOf = ({ userId }: TestPerson) => {
  const grants = platformGrantsOf(server.services.store);
  return { roles: grants.rolesOf(userId), overrides: grants.overridesOf(userId) };
};
/**
 * Newest first, as the expectations on whole histories rely on.
 */
const historyOf = ({ userId }: TestPerson) => platformHistoryOf(server.services.store).about(userId);

const support: PlatformRole[] = ['superadmin_support'];
const reason = 'مناوبة الليل';
const ALERTS = { on: 'system_alerts', action: 'read' } as const;
const GRANT = { on: 'admins', action: 'grant' } as const;
/**
 * Builds an override as it is stored, to be handed to makeOperator and to be compared with what
 * grantsOf reads.
 */
const allow = (pair: { on: string; action: string }): PlatformPermissionOverride => ({ ...pair, effect: 'allow' });

/**
 * Caller and target come last, so that one change can be tried by different people on different
 * accounts.
 */
type Change = (caller: TestPerson, target: TestPerson) => Promise<void>;
/**
 * Called without roles it sends an empty list, which takes all roles away.
 */
const setRoles =
  (...roles: PlatformRole[]): Change =>
  ({ api }, { userId }) =>
    api.platform.admins.setRoles.mutate({ userId, roles, reason });
const setOverride =
  (permission: typeof ALERTS | typeof GRANT, effect: 'allow' | 'deny' = 'allow'): Change =>
  ({ api }, { userId }) =>
    api.platform.admins.setOverride.mutate({ userId, permission, effect, reason });
const clearOverride =
  (permission: typeof ALERTS): Change =>
  ({ api }, { userId }) =>
    api.platform.admins.clearOverride.mutate({ userId, permission, reason });

const anOwner = () => owner;
/** May name operators, and has little else to give. */
const aGranter = () => makeOperator(server, { roles: support, overrides: [allow(GRANT)] });
const anOperator = () => makeOperator(server, { roles: support });
/**
 * Has a second factor as well, so that the ban is the only thing in the way when the test expects
 * a refusal.
 */
const aBannedPerson = async () => {
  const person = await makeGuardedPerson();
  const { rows, store } = server.services;
  const at = new Date().toISOString();
  store.transaction(() =>
    rows.write('user_bans', { id: person.userId, user_id: person.userId, created_at: at, updated_at: at }),
  );
  return person;
};

// Columns: what is being changed, who tries, on whom, the change, and a part of the expected
// sentence. The sentence matters because the code is FORBIDDEN in all rows: it alone shows that
// the intended rule refused and not another one. The two rows on overrides by aGranter differ in
// this: the first permission is one the caller lacks, the second one they hold but still may not
// pass on.
it.each<[string, () => TestPerson | Promise<TestPerson>, (() => Promise<TestPerson>) | 'self', Change, string]>([
  ['own roles', anOwner, 'self', setRoles(), 'بنفسه'],
  ['own permissions', aGranter, 'self', setOverride(ALERTS), 'بنفسه'],
  ['the roles of an owner', anOwner, () => makeOperator(server), setRoles(...support), 'مالك المنصّة'],
  ['the permissions of an owner', anOwner, () => makeOperator(server), setOverride(ALERTS, 'deny'), 'مالك المنصّة'],
  ['who is an owner', anOwner, makeGuardedPerson, setRoles('superadmin_owner'), 'دور مالك المنصّة'],
  ['a role with more than the caller has', aGranter, makeGuardedPerson, setRoles('superadmin_reseller'), 'ليست لديك'],
  ['a permission that the caller lacks', aGranter, anOperator, setOverride(ALERTS), 'يحقّ له منحها'],
  ['the right to grant, but by an owner', aGranter, anOperator, setOverride(GRANT), 'يحقّ له منحها'],
  ['the permissions of somebody without a role', anOwner, makeGuardedPerson, setOverride(ALERTS), 'دور'],
  ['the roles of a banned account', anOwner, aBannedPerson, setRoles(...support), 'محظور'],
  [
    'the roles of an account with a password alone',
    anOwner,
    () => server.makePerson(),
    setRoles(...support),
    'التحقق بخطوتين',
  ],
])('refuses to change %s, with a sentence, and writes nothing', async (_, findCaller, findTarget, change, sentence) => {
  const caller = await findCaller();
  // With 'self' the target must be the very same person, not a second one made the same way.
  const target = findTarget === 'self' ? caller : await findTarget();
  const before = grantsOf(target);
  // If the change went through, refusal would be undefined and the next line would fail, so a
  // missing refusal cannot pass unnoticed.
  const refusal = await change(caller, target).catch((error) => error);
  expect(refusal).toBeInstanceOf(TRPCClientError);
  expect(refusal.data).toMatchObject({ code: 'FORBIDDEN', isUserFacing: true });
  // No second factor would help: the application must not ask for one.
  expect(refusal.data.assuranceReason).toBeUndefined();
  expect(refusal.message).toContain(sentence);
  expect(grantsOf(target)).toEqual(before);
  expect(historyOf(target)).toEqual([]);
});

it('adds somebody once they have a second factor, and shuts them out at once, whatever they were allowed', async () => {
  const huda = await server.makePerson();
  // The same change is tried before and after the factor is shown, so nothing but the factor can
  // account for the difference.
  await expect(setRoles(...support)(owner, huda)).rejects.toThrow('التحقق بخطوتين');
  await showFactor(server, huda);
  await setRoles(...support)(owner, huda);
  await setOverride(ALERTS)(owner, huda);
  // Passes only if the override is in force: the expectation is that this call does not throw.
  await huda.api.platform.systemAlerts.list.query({});
  // A function, because the rows must be read again after the roles are gone.
  const told = () => server.services.rows.find('resolved_platform_permissions', { user_id: huda.userId });
  expect(told()).toContainEqual(expect.objectContaining({ resource: 'system_alerts', action: 'read' }));

  // Only the roles are taken away here; the override must go with them, or the right to the alerts
  // would outlive the dismissal.
  await setRoles()(owner, huda);
  await expect(huda.api.platform.systemAlerts.list.query({})).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  expect(grantsOf(huda)).toEqual({ roles: [], overrides: [] });
  expect(told()).toEqual([]);

  // Again, as a second press would.
  await setRoles()(owner, huda);
  // Nothing is left to clear, so before and after are both null and the call ends quietly, ahead
  // of the check that asks for a role.
  await clearOverride(ALERTS)(owner, huda);
  // Six changes were sent, but only three entries may exist: the refused one and the last two,
  // which changed nothing, leave none. An array must match in length here, so an extra entry would
  // fail.
  expect(historyOf(huda)).toMatchObject([
    {
      action: 'admins.setRoles',
      actor_id: owner.userId,
      reason,
      details: { before: support, after: [], droppedOverrides: [allow(ALERTS)] },
    },
    { action: 'admins.setOverride', reason, details: { ...ALERTS, before: null, after: 'allow' } },
    { action: 'admins.setRoles', reason, details: { before: [], after: support } },
  ]);
});

it('changes one right at a time, so that nothing comes back that another owner withdrew meanwhile', async () => {
  const other = await makeOperator(server);
  const samer = await makeOperator(server, { roles: support, overrides: [allow(ALERTS)] });
  const INSIGHTS = { on: 'insights', action: 'view' } as const;
  const { userId } = samer;
  await clearOverride(ALERTS)(other, samer);
  // The owner sends a single permission and no list. Had the whole set been sent from an earlier
  // view, ALERTS would return with it.
  await owner.api.platform.admins.setOverride.mutate({ userId, permission: INSIGHTS, effect: 'allow', reason });
  expect(grantsOf(samer).overrides).toEqual([allow(INSIGHTS)]);

  await setRoles()(other, samer);
  // Without roles a new override is refused, so it cannot lie in wait until the person is given a
  // role again.
  await expect(setOverride(ALERTS)(owner, samer)).rejects.toThrow('دور');
  expect(grantsOf(samer)).toEqual({ roles: [], overrides: [] });
});

it.each([
  ['an unknown role', 'setRoles', { roles: ['superadmin_king'] }, 'BAD_REQUEST'],
  [
    'an unknown pair',
    'setOverride',
    { permission: { on: 'admins', action: 'delete' }, effect: 'allow' },
    'BAD_REQUEST',
  ],
  ['a reason of blanks', 'setRoles', { roles: support, reason: '  ' }, 'BAD_REQUEST'],
  ['nobody', 'setRoles', { roles: support, userId: '00000000-0000-4000-8000-000000000000' }, 'NOT_FOUND'],
] as const)('refuses %s', async (_, call, input, code) => {
  const person = await makeGuardedPerson();
  // The input is spread last, so a row can replace the reason or the userId. The cast is needed
  // because some rows are wrong on purpose and would not compile.
  const change = owner.api.platform.admins[call].mutate({ userId: person.userId, reason, ...input } as never);
  await expect(change).rejects.toMatchObject({ data: { code } });
  expect(historyOf(person)).toEqual([]);
});

it('lists owners first, then by roles and names, and finds operators and candidates by what is known of them', async () => {
  // Shares the surname of the operators but holds no role: must be missing from list and be the
  // only one among the candidates.
  const stranger = await makeGuardedPerson();
  name(stranger, 'أمجد', 'النوري');
  const both = await makeOperator(server, { roles: ['superadmin_support', 'superadmin_reseller'] });
  name(both, 'آمال', 'النوري');
  const second = await makeOperator(server, { roles: support });
  name(second, 'نور', 'النوري');
  const first = await makeOperator(server, { roles: support, overrides: [allow(ALERTS)] });
  name(first, 'إياد', 'النوري');
  const king = await makeOperator(server);
  name(king, 'يحيى', 'النوري');
  const { store } = server.services;
  store.sqlite.prepare("update accounts set phone = '963944111222' where id = ?").run(second.userId);

  const { list, searchCandidates } = owner.api.platform.admins;
  const find = async (term: string) => (await list.query({ term })).data.map(({ userId }) => userId);
  // The owner leads although made last. Then come the two with support alone, ordered by first
  // name, and at the end the one with two roles.
  expect(await find('النوري')).toEqual([king, first, second, both].map(({ userId }) => userId));
  // The term has blanks around it, an alef without hamza and another final letter than the stored
  // name, and must match all the same.
  expect((await list.query({ term: ' اياد النورى ' })).data).toEqual([
    { ...grantsOf(first), userId: first.userId, firstName: 'إياد', lastName: 'النوري', email: first.email },
  ]);
  expect(await find(both.email)).toEqual([both.userId]);
  // Local form in Arabic digits and international form with a plus: both must lead to the stored
  // 963944111222.
  for (const number of ['٠٩٤٤ ١١١ ٢٢٢', '+963944111222']) expect(await find(number)).toEqual([second.userId]);
  expect(await find('لا أحد')).toEqual([]);

  const found = { userId: stranger.userId, firstName: 'أمجد', lastName: 'النوري', email: stranger.email };
  for (const term of ['النوري', 'امجد', stranger.email]) {
    // The surname is shared by four operators, so a single hit shows that they are left out. The
    // exact comparison also keeps further fields out of the answer.
    expect((await searchCandidates.query({ term })).data).toEqual([found]);
  }
  expect((await searchCandidates.query({ term: first.email })).data).toEqual([]);
});
