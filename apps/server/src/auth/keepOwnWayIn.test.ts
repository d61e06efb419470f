/*
 * Checks, against a running test server, which contacts, passwords and sessions still open an
 * account once somebody gets into a clinic with it. A test usually has the reseller make up an
 * account, lets one or more people sign in to it, and then has one of them open or join a clinic.
 * What counts is the contact that opened that person's session, so the order of the sign-ins
 * matters. The tests share one server and one running phone number, and make new accounts instead
 * of cleaning up.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { hashOf } from '../deviceLinks/linkRequests.ts';
import { enterByCode } from '../test/enterByCode.ts';
import { makeOperator } from '../test/makeOperator.ts';
import {
  makeApiClient,
  makeAuthClient,
  startTestServer,
  type TestPerson,
  type TestServer,
} from '../test/startTestServer.ts';

let server: TestServer;
let reseller: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
});
afterAll(() => server.stop());

/**
 * Raised before each use, so that no two accounts on the shared server get the same number: the
 * first is +963944700001.
 */
let lastNumber = 963_944_700_000;
type Entered = Awaited<ReturnType<typeof enterByCode>>;

/** An account that the reseller makes up, with both contacts "confirmed". */
const makeUp = async (clinic?: string) => {
  const email = `${randomUUID()}@clinic.test`;
  const phone = `+${++lastNumber}`;
  // Without a clinic the account starts with no membership, so the clinic that a test opens or
  // joins later is its first.
  const { userId } = await reseller.api.platform.users.create.mutate({
    email,
    phone,
    autoConfirmEmail: true,
    autoConfirmPhone: true,
    firstName: 'سارة',
    lastName: 'النجّار',
    organization: clinic ? { kind: 'new', name: clinic } : { kind: 'none' },
    roles: clinic ? ['owner', 'doctor'] : [],
  });
  return { userId, email, phone };
};

/**
 * Uses only the `api` of whoever entered, so tests can also pass a session that they signed in by
 * other means than `enterByCode`.
 */
const openClinic = ({ api }: Entered) =>
  api.organization.create.mutate({
    name: 'عيادة سارة',
    country: 'SY',
    preferences: {
      hourCycle: 'follow_locale',
      numberingSystem: 'arab',
      currencyDisplayPreference: 'standard',
      toothNumberingSystem: 'iso_3950',
      primaryHexColor: null,
    },
  });

/**
 * The clinic gets an owner of its own, who invites the address. The person then accepts in their
 * own session, and it is that session whose opener counts.
 */
const joinClinic = async ({ api }: Entered, email: string) => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const { id: inviteId } = await members.rana.api.invite.create.mutate({
    organizationId,
    role: 'admin',
    metadata: null,
    name: null,
    title: null,
    gender: null,
    contact: { kind: 'known', email },
  });
  await api.invite.respond.mutate({ inviteId, action: 'accept' });
};

/**
 * Accounts hold numbers without the plus. It is put back to compare with what `makeUp` returned,
 * and a removed number stays null.
 */
const contactsOf = (userId: string) => {
  const { email, phone } = server.services.accounts.requireAccount(userId);
  return { email, phone: phone && `+${phone}` };
};

it.each([
  ['opens a clinic', openClinic],
  ['accepts an invitation', joinClinic],
])('shuts out the operator who made up the account, once its owner %s', async (_, enterClinic) => {
  const { userId, email, phone } = await makeUp();
  const operator = await enterByCode(server, { phone });
  expect(operator.userId).toBe(userId);
  await operator.auth.updateUser({ password: 'a way back' });
  // Another number of his own is no better.
  const second = `+${++lastNumber}`;
  // This replaces the number on the account, and the code proves that the operator reads it. It
  // must go all the same, since Sara's session is opened by the address.
  await operator.auth.updateUser({ phone: second });
  const code = server.readCode(second.slice(1));
  expect((await operator.auth.verifyOtp({ type: 'phone_change', phone: second, token: code })).error).toBeNull();

  const sara = await enterByCode(server, { email });
  expect(sara.userId).toBe(userId);
  await enterClinic(sara, email);

  expect(contactsOf(userId)).toEqual({ email, phone: null });
  await expect(operator.api.profile.get.query()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
  expect((await operator.auth.signInWithPassword({ email, password: 'a way back' })).error?.code).toBe(
    'invalid_credentials',
  );
  // Neither number belongs to the account any longer, so a code sent there leads into a different
  // one.
  for (const number of [phone, second]) {
    expect((await enterByCode(server, { phone: number })).userId).not.toBe(userId);
  }
  expect((await sara.api.onboarding.state.query()).memberships).toHaveLength(1);
  expect(server.services.outbox.list().find(({ to }) => to === email)?.text).toContain(second);
});

it('counts a computer that a phone has let in as opened by the same contact', async () => {
  const { userId, email, phone } = await makeUp();
  await enterByCode(server, { phone });
  const { api } = await enterByCode(server, { email });
  const anybody = makeApiClient(server.url);
  const claimSecret = randomUUID().repeat(2);
  const { id, qrSecret } = await anybody.deviceLink.createRequest.mutate({ claimHash: hashOf(claimSecret) });
  await api.deviceLink.inspect.mutate({ id, qrSecret });
  await api.deviceLink.approve.mutate({ id });
  const { credential } = await anybody.deviceLink.poll.query({ id, claimSecret, sinceVersion: 2 });
  const auth = makeAuthClient(server.url);
  await auth.verifyOtp({ type: 'magiclink', token_hash: credential?.tokenHash ?? '' });
  await openClinic({ userId, auth, api: makeApiClient(server.url, auth) });
  // Both contacts were proven by a code, so with an unknown opener both would have stayed. That
  // the number is gone shows that the computer's session took over the address as its opener.
  expect(contactsOf(userId)).toEqual({ email, phone: null });
});

it('keeps both contacts of an owner whose clinic the operator made, too', async () => {
  const made = await makeUp('عيادة الياسمين');
  // The second round also shows that the clinic opened by way of the address has left the number
  // working.
  for (const contact of [{ email: made.email }, { phone: made.phone }]) {
    const owner = await enterByCode(server, contact);
    expect(owner.userId).toBe(made.userId);
    await openClinic(owner);
  }
  expect(contactsOf(made.userId)).toEqual({ email: made.email, phone: made.phone });
});

it('keeps contacts that people added themselves', async () => {
  const { userId, email } = await makeUp();
  const sara = await enterByCode(server, { email });
  // As with the operator's second number above, a signed-in person replaces the number. Here,
  // however, the session that adds it was opened by the address, the same contact by which the
  // clinic is opened.
  const own = `+${++lastNumber}`;
  await sara.auth.updateUser({ phone: own });
  await sara.auth.verifyOtp({ type: 'phone_change', phone: own, token: server.readCode(own.slice(1)) });
  await sara.auth.updateUser({ password: 'my own one' });
  await openClinic(sara);
  expect(contactsOf(userId)).toEqual({ email, phone: own });
  expect((await sara.auth.signInWithPassword({ email, password: 'my own one' })).error).toBeNull();

  const self = await server.makePerson();
  // Set directly on the account, not given by an operator, so there is nothing to take away.
  server.services.accounts.setContact(self.userId, { phone: String(++lastNumber) });
  await openClinic(await enterByCode(server, { email: self.email }));
  expect(contactsOf(self.userId)).toEqual({ email: self.email, phone: `+${lastNumber}` });
});

it('removes only contacts that nobody has proved if it is unknown how the session was opened', async () => {
  const { store } = server.services;
  // Unused, the number is unproven while the address is proven, so it goes. Once somebody has
  // entered by it, both are proven and neither counts as foreign.
  for (const isUsed of [false, true]) {
    const { userId, email, phone } = await makeUp();
    if (isUsed) await enterByCode(server, { phone });
    const sara = await enterByCode(server, { email });
    store.sqlite.prepare('update sessions set opened_by = null where account_id = ?').run(userId);
    await openClinic(sara);
    expect(contactsOf(userId)).toEqual({ email, phone: isUsed ? phone : null });
  }
});

it('also shuts out an operator who has told the owner a password', async () => {
  const { userId, email, phone } = await makeUp();
  const operator = await enterByCode(server, { phone });
  await operator.auth.updateUser({ password: 'told to her' });
  // A password typed with the address counts as an entry by the address, so the number is the one
  // to go.
  const auth = makeAuthClient(server.url);
  await auth.signInWithPassword({ email, password: 'told to her' });
  await openClinic({ userId, auth, api: makeApiClient(server.url, auth) });
  expect(contactsOf(userId)).toEqual({ email, phone: null });
  await expect(operator.api.profile.get.query()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
});

it('does not take whoever only knows a password for the one who reads the address', async () => {
  const { userId, email, phone } = await makeUp();
  const operator = await enterByCode(server, { phone });
  const password = 'typed with her address';
  await operator.auth.updateUser({ password });
  // Proves the address before the stranger comes. Only the password in the stranger's session then
  // keeps the account from being declared theirs when they open the clinic.
  await enterByCode(server, { email });
  const stranger = makeAuthClient(server.url);
  const api = makeApiClient(server.url, stranger);
  await stranger.signInWithPassword({ email, password });
  await openClinic({ userId, auth: stranger, api });
  // The first password went when the clinic was opened, because the operator had come in by the
  // number. This new one must fall when Sara, who came by a code, joins hers.
  await stranger.updateUser({ password: 'another one' });

  const sara = await enterByCode(server, { email });
  await joinClinic(sara, email);
  await expect(api.profile.get.query()).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
  expect((await stranger.signInWithPassword({ email, password: 'another one' })).error).toBeTruthy();
  expect(contactsOf(userId)).toEqual({ email, phone: null });
});

it('leaves both contacts, passwords and devices to those who have long used the account', async () => {
  const { userId, email, phone } = await makeUp('عيادة الياسمين');
  const atDesk = await enterByCode(server, { email });
  await atDesk.auth.updateUser({ password: 'my own one' });
  const onPhone = await enterByCode(server, { phone });
  const { sqlite } = server.services.store;
  // Makes both sessions 31 days old, one day past the 30 after which an account counts as settled.
  // `keepOwnWayIn` then returns before it removes anything.
  sqlite
    .prepare('update sessions set created_at = ? where account_id = ?')
    .run(new Date(Date.now() - 31 * DAY_MS).toISOString(), userId);
  await joinClinic(atDesk, email);
  await openClinic(onPhone);
  expect(contactsOf(userId)).toEqual({ email, phone });
  expect((await atDesk.auth.signInWithPassword({ email, password: 'my own one' })).error).toBeNull();
  // The clinic that the operator made, the one joined at the desk and the one opened on the phone.
  expect((await onPhone.api.onboarding.state.query()).memberships).toHaveLength(3);
});

it('signs nobody out who came in by the contact that stays, and tells the other one', async () => {
  const { userId, email, phone } = await makeUp();
  const atHome = await enterByCode(server, { phone });
  await openClinic(await enterByCode(server, { phone }));
  // Both sessions were opened by the number, so the one at home survives and sees the new clinic,
  // too.
  expect((await atHome.api.onboarding.state.query()).memberships).toHaveLength(1);
  expect(contactsOf(userId)).toEqual({ email: null, phone });
  // The notice goes to the address that was removed, and says that signing in by the phone number
  // still works.
  expect(server.services.outbox.list().find(({ to }) => to === email)?.text).toContain('برقم هاتفك');
});
