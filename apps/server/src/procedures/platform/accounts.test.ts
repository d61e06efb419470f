/*
 * Plays operators of the platform against a running test server and checks what they may change in
 * accounts, memberships and clinics. Most steps go through the API of a signed-in person, while
 * rows, outbox and history are read from the server's services to see what was really stored or
 * sent. One server, one owner of the platform and one phone counter serve all tests, and nothing
 * is cleared in between. Each test therefore makes its own people and clinics, and compares totals
 * only with totals taken shortly before.
 */
import { randomUUID } from 'node:crypto';
import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import { completeOnboarding } from '../../onboarding/completeOnboarding.ts';
import { setPlatformRoles } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { rightsOf } from '../../rights/rightsOf.ts';
import { enterByCode } from '../../test/enterByCode.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { makeAuthClient, startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

let server: TestServer;
let owner: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  owner = await makeOperator(server);
  // Later tests look for this name, as the owner's firstName and as the name in a clinic's audit
  // log. The helper is declared further down, which works because the hook runs only after the
  // whole module has been evaluated.
  nameOf(owner, 'نادر', 'الأتاسي');
});
afterAll(() => server.stop());

/**
 * The cast fits the override to whatever type makeOperator asks for, so the compiler won't notice
 * a misspelt action.
 */
const allow = (on: PlatformPermission['on'], action: string) => ({ on, action, effect: 'allow' }) as never;
const IDENTIFIERS = allow('identifiers', 'update');
const PASSWORDS = allow('passwords', 'reset');
/**
 * Matches two Arabic characters with a space between them, hence a message of at least two Arabic
 * words. A bare code such as FORBIDDEN fails it.
 */
const ARABIC = /[؀-ۿ] [؀-ۿ]/;
/**
 * Describes a refused call for toMatchObject, which ignores the other fields of the error. Without
 * a pattern, any message that isn't empty will do.
 */
const refused = (code: string, message: RegExp = /./) => ({ message: expect.stringMatching(message), data: { code } });

/**
 * Writes straight to the profile's row, past the API and its checks. A person without a profile is
 * left as they are.
 */
const nameOf = ({ userId }: TestPerson, first_name: string, last_name: string) => {
  const { rows, store } = server.services;
  const [profile] = rows.find('user_profiles', { user_id: userId });
  if (profile) store.transaction(() => rows.write('user_profiles', { ...profile, first_name, last_name }));
};

/**
 * Counts up before use, so the first number is +963944600001 and no two calls share one. On a
 * shared server a repeated number would already belong to another test's account.
 */
let lastNumber = 963_944_600_000;
const newPhone = () => `+${++lastNumber}`;

/** A clinic that a reseller looks after, or nobody. */
const makeClinic = async (reseller?: TestPerson) => {
  const clinic = await server.makeClinic({ rana: ['owner'], lina: ['doctor'] });
  const { organizationId: organization_id, members } = clinic;
  // What ties a clinic to a reseller is onboarded_by in its opening. Without a reseller no opening
  // is added here, and the clinic counts as foreign to every reseller in these tests.
  if (reseller) {
    const opening = { organization_id, created_by: members.rana.userId, opened_at: new Date().toISOString() };
    clinicOpeningsOf(server.services.store).add({ ...opening, onboarded_by: reseller.userId });
  }
  return clinic;
};

/**
 * Reads the stored row, so a disabled membership is found too. Undefined means that the row is
 * gone or never existed.
 */
const membershipOf = (user_id: string, organization_id: string) =>
  server.services.rows.find('user_organization_associations', { user_id, organization_id })[0];

/**
 * Asks as the owner of the platform what operators get to see. Unlike membershipOf, this leaves
 * out a member whom an operator removed, even if the row was kept.
 */
const listed = async (userId: string) => {
  const where = [{ field: 'user_id' as const, op: 'eq' as const, value: userId }];
  return (await owner.api.platform.users.memberships.query({ where })).data;
};

it('opens no invitation to an address that only an operator has confirmed', async () => {
  const reseller = await makeOperator(server, { roles: ['superadmin_reseller'], overrides: [IDENTIFIERS] });
  const { members, organizationId } = await makeClinic();
  const sara = `${randomUUID()}@clinic.test`;
  const asked = makeAuthClient(server.url);
  // This code is requested while no account has the address. It is kept until the address sits on
  // a foreign account, to see whether it still works there.
  await asked.signInWithOtp({ email: sara });
  const earlierCode = server.readCode(sara);
  const { id: inviteId } = await members.rana.api.invite.create.mutate({
    organizationId,
    role: 'admin',
    metadata: null,
    name: null,
    title: null,
    gender: null,
    contact: { kind: 'known', email: sara },
  });

  const madeUp = await server.makePerson();
  const phone = newPhone();
  const { userId } = madeUp;
  // The operator puts Sara's address on an account that isn't hers, together with a number at
  // which somebody else receives the codes.
  await reseller.api.platform.users.changeEmail.mutate({ userId, email: sara, autoConfirm: true });
  await reseller.api.platform.users.setPhone.mutate({ userId, phone, autoConfirm: true });

  // Entering by the number proves the number only. The address is marked as confirmed on the same
  // account, but nobody has read a code there.
  const thief = await enterByCode(server, { phone });
  expect(thief.userId).toBe(userId);
  // Asks for the address that the account already has. The result isn't looked at, because what
  // counts is that the invitation stays hidden and can't be accepted afterwards.
  await thief.auth.updateUser({ email: sara });
  expect(await thief.api.invite.listForMe.query()).toEqual([]);
  await expect(thief.api.invite.respond.mutate({ inviteId, action: 'accept' })).rejects.toMatchObject(
    refused('NOT_FOUND'),
  );
  // Sent for an account of her own, it proves nothing for this one.
  expect((await asked.verifyOtp({ type: 'email', email: sara, token: earlierCode })).error?.code).toBe('otp_expired');

  // A code that was read at the address itself is the proof that was lacking, and now the
  // invitation is listed.
  const { api } = await enterByCode(server, { email: sara });
  expect(await api.invite.listForMe.query()).toMatchObject([{ id: inviteId }]);
});

it('keeps a reseller out of clinics that are not theirs', async () => {
  const reseller = await makeOperator(server, {
    roles: ['superadmin_reseller'],
    overrides: [IDENTIFIERS, PASSWORDS],
  });
  const { members, organizationId } = await makeClinic();
  const own = await makeClinic(reseller);
  const { users, teamMembers } = reseller.api.platform;
  const { userId, memberId: membershipId } = members.lina;
  // Tries to make the reseller a member of the given clinic, which would let them see it from the
  // inside.
  const intoClinic = (clinic: string, ...roles: ('owner' | 'admin')[]) =>
    users.assign.mutate({
      userId: reseller.userId,
      organization: { kind: 'existing', organizationId: clinic },
      roles,
    });
  // Names the foreign clinic with its own member. Further down orgId is swapped for the reseller's
  // clinic while the membership stays foreign.
  const toClinic = { orgId: organizationId, membershipId, disabled: true };

  await expect(intoClinic(organizationId, 'admin')).rejects.toMatchObject(refused('FORBIDDEN'));
  // Even in a clinic that they look after, a reseller can't become an owner. The code differs from
  // that for a foreign clinic, as it is the role that is refused.
  await expect(intoClinic(own.organizationId, 'owner')).rejects.toMatchObject(refused('BAD_REQUEST'));
  // A real membership of a foreign clinic and an id that doesn't exist get the same answer, so a
  // reseller can't find out which ids are in use.
  for (const known of [membershipId, randomUUID()]) {
    await expect(users.removeMembership.mutate({ userId, membershipId: known })).rejects.toMatchObject(
      refused('NOT_FOUND'),
    );
  }
  // With the true clinic the call is forbidden. With the reseller's own clinic in its place the
  // membership isn't found there, so naming another clinic doesn't get round the check.
  await expect(teamMembers.setMemberDisabled.mutate(toClinic)).rejects.toMatchObject(refused('FORBIDDEN'));
  await expect(teamMembers.setMemberDisabled.mutate({ ...toClinic, orgId: own.organizationId })).rejects.toMatchObject(
    refused('NOT_FOUND'),
  );
  // Whoever sets a member's password is in their clinic, too.
  await expect(users.setPassword.mutate({ userId, password: 'abcd1234' })).rejects.toMatchObject(
    refused('FORBIDDEN', ARABIC),
  );
  // An error alone wouldn't show that nothing was written, so the rows are read after all
  // refusals.
  expect(membershipOf(userId, organizationId)?.disabled_at).toBeNull();
  expect(membershipOf(reseller.userId, own.organizationId)).toBeUndefined();

  // The same calls succeed in the reseller's own clinic. The refusals above thus came from the
  // clinic or the role, and not from a right that the reseller lacks.
  await users.setPassword.mutate({ userId: own.members.lina.userId, password: 'abcd1234' });
  await intoClinic(own.organizationId, 'admin');
  expect(membershipOf(reseller.userId, own.organizationId)?.roles).toBe('["admin"]');
});

it('lets the support rename everybody, but a reseller only their own people, as the menu of the account says', async () => {
  const reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
  const support = await makeOperator(server, { roles: ['superadmin_support'] });
  const own = await makeClinic(reseller);
  const foreign = await makeClinic();
  const stranger = await server.makePerson();
  // An account without any clinic. It can be the reseller's only because they opened it.
  const opened = await reseller.api.platform.users.create.mutate(
    newUser({ organization: { kind: 'none' }, roles: [] }),
  );
  // The order matters, since the results below are compared by position: a member of the
  // reseller's clinic, an account they opened, a member of a foreign clinic, a person without a
  // clinic, and another operator.
  const people = [own.members.lina, opened, foreign.members.lina, stranger, await makeOperator(server)];
  const rename = async ({ api }: TestPerson, userId: string) => {
    const { users } = api.platform;
    // The refusals are read before the attempt, as a menu would do it, and then compared with what
    // the attempt really answers.
    const { refusals } = await users.get.query({ userId });
    const name = { firstName: 'لينا', lastName: 'خوري', completeOnboarding: false };
    // Turns the outcome into a value: null if the name was changed, otherwise the message of the
    // refusal. That is the form in which get announces it.
    const refusal = await users.updateProfile.mutate({ userId, ...name }).then(
      () => null,
      (error) => error.message,
    );
    // The announced reason must equal the real one word for word. If get said null and the update
    // failed, or the other way round, the comparison would fail.
    expect(refusals).toEqual({ name: refusal, waysIn: null, ban: null });
    return refusal === null;
  };
  // Promise.all keeps the order of the people, whichever call ends first, so the third false below
  // belongs to the other operator.
  const renamedBy = (operator: TestPerson) => Promise.all(people.map(({ userId }) => rename(operator, userId)));
  expect(await renamedBy(reseller)).toEqual([true, true, false, false, false]);
  expect(await renamedBy(support)).toEqual([true, true, true, true, true]);
});

it('lets nobody but an owner of the platform change how its operators sign in', async () => {
  // Has the rights to change contacts and passwords, so what is refused below is refused because
  // the target is an operator.
  const support = await makeOperator(server, {
    roles: ['superadmin_support'],
    overrides: [IDENTIFIERS, PASSWORDS, allow('organizations', 'read_all')],
  });
  const colleague = await makeOperator(server, { roles: ['superadmin_support'] });
  const doctor = await server.makePerson();
  // Returns functions and not promises, so a change starts only when the loop calls it. Started
  // all at once, a rejection could go unhandled while an earlier one is awaited.
  const changes = ({ userId }: TestPerson, { api }: TestPerson) => [
    () => api.platform.users.changeEmail.mutate({ userId, email: `${randomUUID()}@a.test`, autoConfirm: true }),
    () => api.platform.users.setPhone.mutate({ userId, phone: newPhone(), autoConfirm: true }),
    () => api.platform.users.setPassword.mutate({ userId, password: 'abcd1234' }),
  ];
  for (const target of [owner, colleague]) {
    for (const change of changes(target, support)) {
      await expect(change()).rejects.toMatchObject(refused('FORBIDDEN', ARABIC));
    }
    // The account also announces the reason under waysIn, so the refusal is known without trying a
    // change.
    const { refusals } = await support.api.platform.users.get.query({ userId: target.userId });
    expect(refusals?.waysIn).toMatch(ARABIC);
  }
  // The counterpart: support may make all three changes for somebody who is no operator, and the
  // owner may make them for an operator.
  for (const change of [...changes(doctor, support), ...changes(colleague, owner)]) await change();
});

it('sets a password that works at once, and signs the other devices out', async () => {
  const doctor = await server.makePerson({ password: 'forgotten' });
  const { userId, email } = doctor;
  const auth = makeAuthClient(server.url);
  // Eleven wrong guesses at once bring the sign-in to its limit, and at least one is answered with
  // 429. Without this, the test couldn't show that a new password also ends the wait.
  const guesses = Array.from({ length: 11 }, () => auth.signInWithPassword({ email, password: 'a guess' }));
  expect((await Promise.all(guesses)).map(({ error }) => error?.status)).toContain(429);
  await owner.api.platform.users.setPassword.mutate({ userId, password: 'new-password' });
  // The doctor's session from before the change has ended.
  await expect(doctor.api.profile.get.query()).rejects.toMatchObject(refused('UNAUTHORIZED'));
  // The old password is answered as wrong and no longer as tried too often, and the new one is
  // accepted right after it, although the guesses were made a moment ago.
  expect((await auth.signInWithPassword({ email, password: 'forgotten' })).error?.code).toBe('invalid_credentials');
  expect((await auth.signInWithPassword({ email, password: 'new-password' })).data.user?.id).toBe(userId);

  const [event] = platformHistoryOf(server.services.store).about(userId);
  expect(event).toMatchObject({ action: 'users.setPassword', actor_id: owner.userId, details: {} });

  // Setting one's own password must not end the session from which it is done: the same client can
  // still read its profile.
  await owner.api.platform.users.setPassword.mutate({ userId: owner.userId, password: 'new-password' });
  expect(await owner.api.profile.get.query()).toMatchObject({ firstName: 'نادر' });
});

it('stores no password for an operator who is dismissed while it is prepared', async () => {
  const support = await makeOperator(server, { roles: ['superadmin_support'], overrides: [PASSWORDS] });
  const { userId } = await server.makePerson({ password: 'the old one' });
  const { accounts } = server.services;
  // Kept to compare at the end, since a refused call could still have replaced the password.
  const hash = accounts.requireAccount(userId).password_hash;
  const { setPassword } = accounts;
  // Dismisses the operator at the moment when the procedure has already called setPassword, then
  // goes on with the real function and the same arguments. A right that was checked only at the
  // start of the call would still hold here. The replacement serves one call, after which the real
  // function is used again.
  vi.spyOn(accounts, 'setPassword').mockImplementationOnce((...details) => {
    setPlatformRoles(server.services, support.userId, []);
    return setPassword(...details);
  });
  const change = support.api.platform.users.setPassword.mutate({ userId, password: 'abcd1234' });
  await expect(change).rejects.toMatchObject(refused('FORBIDDEN'));
  expect(accounts.requireAccount(userId).password_hash).toBe(hash);
  // Nothing was changed, so the history of the account mustn't tell of a change either.
  expect(platformHistoryOf(server.services.store).about(userId)).toEqual([]);
});

it('corrects a name, after which the person signs in by a code to their number', async () => {
  const support = await makeOperator(server, { roles: ['superadmin_support'] });
  const phone = newPhone();
  const { accounts, outbox } = server.services;
  // Made directly through the accounts, with a number only, so there is no name until the operator
  // enters one.
  const { id: userId } = await accounts.createAccount({ phone, confirmed: true });
  // The spaces around the first name are deliberate: the profile read below has it without them.
  const name = { firstName: ' لينا ', lastName: 'خوري' };
  await support.api.platform.users.updateProfile.mutate({ userId, ...name, completeOnboarding: true });
  const lina = await enterByCode(server, { phone });
  expect(lina.userId).toBe(userId);
  expect(await lina.api.profile.get.query()).toMatchObject({ firstName: 'لينا', lastName: 'خوري' });
  // The outbox keeps numbers without the plus sign, so +963944600001 is looked up as 963944600001.
  expect(outbox.list().find(({ to }) => to === phone.slice(1))?.channel).toBe('whatsapp');
});

it('leaves an address unconfirmed until a code is entered, if the operator says so', async () => {
  const password = 'abcd1234';
  const { userId, email: old } = await server.makePerson({ password });
  const email = `${randomUUID()}@clinic.test`;
  // Sent in capitals and with a leading space, while the address is used in small letters below.
  // Both must lead to the same account.
  await owner.api.platform.users.changeEmail.mutate({
    userId,
    email: ` ${email.toUpperCase()}`,
    autoConfirm: false,
  });
  const auth = makeAuthClient(server.url);
  // The password is right, but it doesn't open the account as long as its new address is
  // unconfirmed.
  expect((await auth.signInWithPassword({ email, password })).error?.code).toBe('email_not_confirmed');
  // Entering the code confirms the address and leads to the same account, so the password works
  // from then on.
  expect((await enterByCode(server, { email })).userId).toBe(userId);
  expect((await auth.signInWithPassword({ email, password })).error).toBeNull();
  // The old address has been given up. A code sent there leads to a different account, not back to
  // this one.
  expect((await enterByCode(server, { email: old })).userId).not.toBe(userId);
});

it('says that an address or a number belongs to another account', async () => {
  const [{ userId }, other] = await Promise.all([server.makePerson(), server.makePerson()]);
  const phone = newPhone();
  const { users } = owner.api.platform;
  await users.setPhone.mutate({ userId: other.userId, phone, autoConfirm: true });
  const taken = refused('CONFLICT', ARABIC);
  await expect(users.setPhone.mutate({ userId, phone, autoConfirm: true })).rejects.toMatchObject(taken);
  // An address in capitals is still the same address, so changing the case can't give it to a
  // second account.
  await expect(
    users.changeEmail.mutate({ userId, email: other.email.toUpperCase(), autoConfirm: true }),
  ).rejects.toMatchObject(taken);
});

it('keeps the treatments of a doctor who is removed, and gives her the same place when she comes back', async () => {
  const { members, organizationId } = await makeClinic();
  const { userId, memberId: membershipId } = members.lina;
  const { rows, store } = server.services;
  const treatment = randomUUID();
  const own = { user_id: userId, organization_id: organizationId };
  // The treatment makes the clinic keep records that point to her membership, so removal disables
  // the row instead of deleting it. The override is there to see whether an extra right survives
  // her removal.
  store.transaction(() => {
    rows.write('treatments', { id: treatment, assigned_organization_member_id: membershipId });
    rows.write('permission_overrides', { id: randomUUID(), ...own, on: 'insights', action: 'view', effect: 'allow' });
  });
  const { users } = owner.api.platform;
  // Called twice with the same input: refused while she is still a member, accepted once she has
  // been removed.
  const assign = () =>
    users.assign.mutate({ userId, organization: { kind: 'existing', organizationId }, roles: ['assistant'] });
  await expect(assign()).rejects.toMatchObject(refused('CONFLICT', ARABIC));

  await users.removeMembership.mutate({ userId, membershipId });
  // For the rights and for the operators' list she is gone, yet the row remains with the time at
  // which it was disabled.
  expect(rightsOf(rows, userId, organizationId)).toBeUndefined();
  expect(await listed(userId)).toEqual([]);
  expect(membershipOf(userId, organizationId)?.disabled_at).toBeTruthy();

  await assign();
  // The id is the one from before, so the treatment still points to her. The role is the newly
  // given one, and no longer doctor.
  expect(await listed(userId)).toMatchObject([{ id: membershipId, roles: ['assistant'], disabled_at: null }]);
  expect(rows.read('treatments', treatment)?.assigned_organization_member_id).toBe(membershipId);
  // The right that she once got as an exception doesn't come back with her. Otherwise an assistant
  // would inherit what was allowed to the doctor.
  expect(rightsOf(rows, userId, organizationId)?.may('insights.view')).toBe(false);
  // Distinct names show that every entry in this clinic's log carries the operator's name. With
  // pluck the statement gives plain values instead of rows.
  const names = store.sqlite
    .prepare('select distinct performed_by_user_name from audit_log where organization_id = ?')
    .pluck();
  expect(names.all(organizationId)).toEqual(['نادر الأتاسي']);
});

it('shows a removed member again once the clinic has let them in itself', async () => {
  const { members, organizationId } = await makeClinic();
  const { userId, memberId: membershipId } = members.lina;
  const { rows, store } = server.services;
  // Without a record that points to the membership, its removal would delete the row, and there
  // would be nothing for the clinic to enable again.
  store.transaction(() =>
    rows.write('treatments', { id: randomUUID(), assigned_organization_member_id: membershipId }),
  );
  await owner.api.platform.users.removeMembership.mutate({ userId, membershipId });
  const setDisabled = (disabled: boolean) =>
    members.rana.api.teamMembers.setMemberDisabled.mutate({ organizationId, membershipId, disabled });
  // An owner of the clinic lets the member in again, which also ends the removal by the operator.
  await setDisabled(false);
  expect(await listed(userId)).toHaveLength(1);
  await setDisabled(true);
  // Disabled by the clinic, the member stays on the operators' list. Only removal by an operator
  // hides them, so the two states must be kept apart.
  expect(await listed(userId)).toHaveLength(1);
});

it('removes a member of whom the clinic has no records, but never its only owner', async () => {
  const { members, organizationId } = await makeClinic();
  const { rana, lina } = members;
  const remove = ({ userId, memberId: membershipId }: typeof rana) =>
    owner.api.platform.users.removeMembership.mutate({ userId, membershipId });
  // No treatment points to Lina, so her row is deleted, unlike in the tests above, where it is
  // only disabled.
  await remove(lina);
  expect(membershipOf(lina.userId, organizationId)).toBeUndefined();
  // Rana is the only owner, and the clinic would be left without one.
  await expect(remove(rana)).rejects.toMatchObject(refused('CONFLICT', ARABIC));
});

it('disables a member with the invitations that they sent, but no owner', async () => {
  // Two owners, so that the refusal for Huda can't be explained by her being the last one.
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], huda: ['owner'], sami: ['admin'] });
  const { id } = await members.sami.api.invite.create.mutate({
    organizationId,
    role: 'assistant',
    metadata: null,
    name: 'عمر',
    title: null,
    gender: null,
    contact: { kind: 'code' },
  });
  const disable = ({ memberId: membershipId }: typeof members.sami) =>
    owner.api.platform.teamMembers.setMemberDisabled.mutate({ orgId: organizationId, membershipId, disabled: true });
  await disable(members.sami);
  // The invitation falls together with its sender. Left open, it could still bring somebody in on
  // behalf of a disabled member.
  expect(server.services.rows.read('user_organization_invites', id)?.status).toBe('rejected');
  await expect(disable(members.huda)).rejects.toMatchObject(refused('FORBIDDEN', ARABIC));
});

it('opens a clinic for its owner, which the reseller looks after', async () => {
  const reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
  const { userId, api } = await server.makePerson();
  // Builds the same request each time, as a device would repeat it when no answer arrived.
  const assign = () =>
    reseller.api.platform.users.assign.mutate({
      userId,
      organization: { kind: 'new', name: 'عيادة الأمل', description: 'للأطفال' },
      roles: ['owner', 'admin'],
    });
  await assign();
  // The first answer may have been lost.
  await assign();
  const { memberships } = await api.onboarding.state.query();
  // A list of exactly one shows that the repeated call opened no second clinic. The clinic counts
  // as created by its owner, although the reseller made the call.
  expect(memberships).toEqual([
    {
      organizationId: expect.any(String),
      name: 'عيادة الأمل',
      completed: false,
      createdByMe: true,
      isWithoutPlace: true,
      description: 'للأطفال',
      roles: ['owner', 'admin'],
    },
  ]);
  const [{ organizationId = '' } = {}] = memberships;
  // The opening names both: the owner as the one who created the clinic, and the reseller as the
  // one who looks after it.
  expect(clinicOpeningsOf(server.services.store).find(organizationId)).toMatchObject({
    created_by: userId,
    onboarded_by: reseller.userId,
  });
  // Where it is, nobody has said yet: its owner does in the first steps, as of a clinic of their own.
  const place = () => server.services.rows.read('organizations', organizationId);
  expect(place()).toMatchObject({ country: null, timezone: null });
  const preferences = {
    primaryHexColor: null,
    numberingSystem: 'latn',
    currencyDisplayPreference: 'standard',
    hourCycle: 'follow_device',
    toothNumberingSystem: 'iso_3950',
  } as const;
  const described = { name: 'عيادة الأمل في دبي', country: 'AE', preferences } as const;
  // Creating a clinic in the first steps completes the one that was opened and answers its id,
  // instead of adding another.
  expect(await api.organization.create.mutate(described)).toEqual({ organizationId });
  // Time zone and currencies follow from the country: AE gives Asia/Dubai, and AED together with
  // USD.
  expect(place()).toMatchObject({ name: described.name, country: 'AE', timezone: 'Asia/Dubai' });
  expect(server.services.rows.find('organization_preferences', { organization_id: organizationId })).toMatchObject([
    { enabled_currencies: '["AED","USD"]' },
  ]);
  // Once the country is known the mark is left out altogether, not set to false.
  expect((await api.onboarding.state.query()).memberships[0]).not.toHaveProperty('isWithoutPlace');
  const where = [{ field: 'user_id' as const, op: 'eq' as const, value: userId }];
  expect((await reseller.api.platform.users.memberships.query({ where })).data).toHaveLength(1);

  // Nobody is asked twice: a further clinic is in the same country.
  completeOnboarding(server.services, userId);
  const organization = { kind: 'new', name: 'عيادة الأمل الثانية' } as const;
  await reseller.api.platform.users.assign.mutate({ userId, organization, roles: ['owner'] });
  const [further] = server.services.rows.find('organizations', { name: organization.name });
  expect(further).toMatchObject({ country: 'AE', timezone: 'Asia/Dubai' });
});

/**
 * A complete request that would be accepted, with a fresh address each time. The details are
 * spread last, so they replace whole fields, and `{ email: undefined }` takes the address away.
 */
const newUser = (details: object = {}) => ({
  email: `${randomUUID()}@clinic.test`,
  autoConfirmEmail: true,
  autoConfirmPhone: true,
  firstName: 'سارة',
  lastName: 'النجّار',
  organization: { kind: 'new' as const, name: 'عيادة الياسمين' },
  roles: ['owner' as const, 'doctor' as const],
  ...details,
});

/**
 * Counts the rows in the tables that the creation of an account may touch. Rows of earlier tests
 * are included, so the numbers mean something only when compared with each other.
 */
const counts = () =>
  ['accounts', 'organizations', 'user_organization_associations', 'user_profiles', 'clinic_openings'].map((table) =>
    server.services.store.sqlite.prepare(`select count(*) from ${table}`).pluck().get(),
  );

it('makes an account with its clinic, into which both contacts lead', async () => {
  const reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
  const phone = newPhone();
  const input = newUser({ phone });
  const { userId } = await reseller.api.platform.users.create.mutate(input);
  // Each contact is entered on its own and must lead to the same account, with its name and
  // clinic.
  for (const contact of [{ phone }, { email: input.email }]) {
    const sara = await enterByCode(server, contact);
    expect(sara.userId).toBe(userId);
    expect(await sara.api.profile.get.query()).toMatchObject({ firstName: 'سارة', lastName: 'النجّار' });
    const { memberships } = await sara.api.onboarding.state.query();
    // The roles were sent as owner, doctor and come back as doctor, owner. The comparison depends
    // on the order.
    expect(memberships).toMatchObject([{ roles: ['doctor', 'owner'], createdByMe: true }]);
    expect(clinicOpeningsOf(server.services.store).find(memberships[0]?.organizationId ?? '')).toMatchObject({
      onboarded_by: reseller.userId,
    });
  }
});

it('makes all of an account or nothing, and says what is in the way', async () => {
  const reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
  const support = await makeOperator(server, { roles: ['superadmin_support'] });
  const { organizationId, members } = await makeClinic();
  const own = await makeClinic(reseller);
  const phone = newPhone();
  // The number is stored here without its plus sign, while the request below sends it with one.
  // The conflict must be noticed all the same.
  server.services.accounts.setContact(members.rana.userId, { phone: phone.slice(1) });
  const into = (id: string, ...roles: string[]) => ({ organization: { kind: 'existing', organizationId: id }, roles });
  // Taken after the setup, so that any difference at the end comes from the refused calls.
  const before = counts();
  // Each row changes one thing in a valid request: a taken address, a taken number, a foreign
  // clinic, the role of owner in an existing clinic, no contact at all, a new clinic without an
  // owner, and an operator who may not create accounts. The patterns of the first two make sure
  // that the message names the right contact.
  for (const [operator, details, code, message] of [
    [reseller, { email: members.rana.email.toUpperCase() }, 'CONFLICT', /البريد الإلكتروني مستخدم/],
    [reseller, { phone }, 'CONFLICT', /رقم الهاتف هذا مستخدم/],
    [reseller, into(organizationId, 'admin'), 'FORBIDDEN', /./],
    [reseller, into(own.organizationId, 'owner'), 'BAD_REQUEST', /./],
    [reseller, { email: undefined }, 'BAD_REQUEST', /./],
    [reseller, { roles: ['doctor'] }, 'BAD_REQUEST', /./],
    [support, {}, 'FORBIDDEN', /./],
  ] as const) {
    await expect(operator.api.platform.users.create.mutate(newUser(details))).rejects.toMatchObject(
      refused(code, message),
    );
  }
  // A call that failed halfway, for instance after the account but before its clinic, would show
  // up here as a higher count.
  expect(counts()).toEqual(before);
  // With a permitted role in the reseller's own clinic, the same kind of request goes through.
  await reseller.api.platform.users.create.mutate(newUser(into(own.organizationId, 'admin')));
});

it('writes to a contact that still has to be confirmed, and counts neither as proven', async () => {
  const phone = newPhone();
  // Only the address is left to be confirmed, while the number keeps the default of being
  // confirmed by the operator.
  const { email, ...input } = newUser({ phone, autoConfirmEmail: false, organization: { kind: 'none' }, roles: [] });
  const { userId } = await owner.api.platform.users.create.mutate({ email, ...input });
  const { accounts, outbox } = server.services;
  expect(accounts.requireAccount(userId)).toMatchObject({
    email_confirmed_at: null,
    phone_confirmed_at: expect.any(String),
  });
  // The number has a time of confirmation, yet it isn't proven, because that time came from an
  // operator and not from a code entered by its holder.
  expect(accounts.provenContactsOf(userId)).toEqual({ email: null, phone: null });
  const told = outbox.list().map(({ to }) => to);
  // A message goes to the address, which still awaits confirmation, and none to the number.
  expect([told.includes(email), told.includes(phone.slice(1))]).toEqual([true, false]);
});
