/*
 * Tests signing in with Google and Apple, and linking and unlinking them, through the Supabase
 * client against a running test server. A client asks for the provider's address, `choose` acts as
 * the person on the local page and reads tokens or an error out of the redirect, and the tokens
 * become the client's session. All tests share one server and its accounts, so what one leaves
 * behind, such as the account of an identity, is there for the next, and some remove accounts for
 * that reason.
 */
import type { GoTrueClient } from '@supabase/auth-js';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeAuthClient, startTestServer, type TestServer } from '../../test/startTestServer.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { totpCode } from '../secondFactors/totp.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const redirectTo = 'quorvelane://auth/callback';

/** Chooses a test identity on the page that stands in for the provider's. */
const choose = async (address: string | null | undefined, subject: string) => {
  // The page has to offer the identity before it is chosen, which catches a subject that belongs
  // to the other provider. An empty subject finds the button that cancels.
  const page = await fetch(address ?? '');
  expect(await page.text()).toContain(`value="${subject}"`);
  // The redirect leads to the scheme of an application, which fetch can't follow, so it is read
  // from the header instead.
  const answer = await fetch(address ?? '', {
    method: 'POST',
    body: new URLSearchParams({ subject }),
    redirect: 'manual',
  });
  const [callback, values] = (answer.headers.get('location') ?? '').split('#');
  expect(callback).toBe(redirectTo);
  return Object.fromEntries(new URLSearchParams(values)) as Record<string, string>;
};

/**
 * Gives back either an error code or a user id, so a test that expects one of them sees undefined
 * if the other happened.
 */
const enter = async (subject: string, provider: 'google' | 'apple' = 'google') => {
  const auth = makeAuthClient(server.url);
  const { data } = await auth.signInWithOAuth({ provider, options: { redirectTo, skipBrowserRedirect: true } });
  const { access_token = '', refresh_token = '', error_code } = await choose(data.url, subject);
  if (error_code) return { auth, error_code };
  const session = await auth.setSession({ access_token, refresh_token });
  return { auth, userId: session.data.user?.id };
};

/** Where the holder of the session chooses an identity to link. */
const linkAddress = async (auth: GoTrueClient, provider: 'google' | 'apple' = 'google') => {
  // The client must hold a session already. The address carries a link id that works once, so
  // every attempt needs a new address.
  const { data } = await auth.linkIdentity({ provider, options: { redirectTo, skipBrowserRedirect: true } });
  return data.url;
};

const unlink = async (auth: GoTrueClient, provider: string) => {
  const { identities = [] } = (await auth.getUser()).data.user ?? {};
  const identity = identities.find((linked) => linked.provider === provider);
  // Throws, since undefined is what a successful unlinking returns.
  if (!identity) throw new Error(`Not linked with ${provider}`);
  return (await auth.unlinkIdentity(identity)).error?.code;
};

/** How often the contact was told that linked accounts changed. */
const countNotices = (email: string) =>
  server.services.outbox.list().filter(({ to, text }) => to === email && text.includes('الحسابات المرتبطة')).length;

it('signs in as the chosen identity, always into the same account', async () => {
  const { userId, auth } = await enter('apple-hidden', 'apple');
  expect(userId).toBeDefined();
  expect((await enter('apple-hidden', 'apple')).userId).toBe(userId);
  expect((await enter('google-layla')).userId).not.toBe(userId);
  expect((await auth.getUser()).data.user?.identities).toMatchObject([{ provider: 'apple', id: 'apple-hidden' }]);
});

it('finds the account of the address that the provider has confirmed, and tells its owner once', async () => {
  const email = 'owner@demo.quorvelane.test';
  const { id } = await server.services.accounts.createAccount({ email, confirmed: true });
  // The first sign-in finds the account by its address and adds the identity; the second finds the
  // identity itself and adds nothing, hence a single notice.
  expect((await enter('google-owner')).userId).toBe(id);
  expect((await enter('google-owner')).userId).toBe(id);
  expect(countNotices(email)).toBe(1);
});

it('proves an address that an operator had given the account', async () => {
  const { accounts } = server.services;
  const { userId = '' } = await enter('apple-layla', 'apple');
  const email = 'layla@icloud.test';
  // With another address on the account, signing in proves nothing: only an address equal to the
  // identity's is confirmed.
  accounts.giveContact(userId, { email: 'other@gmail.test' }, { isConfirmed: true });
  await enter('apple-layla', 'apple');
  expect(accounts.provenContactsOf(userId).email).toBeNull();
  accounts.giveContact(userId, { email }, { isConfirmed: true });
  await enter('apple-layla', 'apple');
  expect(accounts.provenContactsOf(userId).email).toBe(email);
});

it('says that the person declined', async () => {
  expect(await enter('')).toMatchObject({ error_code: 'access_denied' });
});

it('links an identity at the host by which it was called', async () => {
  const { accessToken } = await server.makePerson();
  // The same server under another host name: the answer must follow the request's host, not a
  // configured one.
  const called = server.url.replace('localhost', '127.0.0.1');
  const answer = await fetch(`${called}/auth/v1/user/identities/authorize?provider=google`, {
    headers: { authorization: `Bearer ${await accessToken()}` },
  });
  expect(new URL((await answer.json()).url).origin).toBe(called);
});

it('links an identity to the session that asked, and to no second account', async () => {
  const { auth, userId } = await server.makePerson();
  const factor = (await auth.mfa.enroll({ factorType: 'totp' })).data;
  // Raises the session to aal2 first, so that the check after linking can tell the continued
  // session from a new one.
  await auth.mfa.challengeAndVerify({ factorId: factor?.id ?? '', code: totpCode(factor?.totp.secret ?? '') });
  const before = (await auth.getClaims()).data?.claims;
  const address = await linkAddress(auth);
  const { access_token = '', refresh_token = '' } = await choose(address, 'google-yousef');
  await auth.setSession({ access_token, refresh_token });
  expect((await auth.getClaims()).data?.claims).toMatchObject({ aal: 'aal2', session_id: before?.session_id });
  // The link ended with its first use. The page still opens, but choosing on it is refused.
  expect((await choose(address, 'google-yousef')).error_code).toBe('session_not_found');

  const other = await server.makePerson();
  expect((await choose(await linkAddress(other.auth), 'google-yousef')).error_code).toBe('identity_already_exists');
  // The account that a sign-in with it has opened is empty.
  const emptyId = (await enter('apple-hidden', 'apple')).userId;
  expect(emptyId).not.toBe(other.userId);
  const busy = await server.makePerson();
  // Thirty changes that do nothing use up what this account may change for now, so the link below
  // is refused.
  for (let changes = 0; changes < 30; changes++) changeWaysIn(server.services, busy.userId, 'identity', () => {});
  expect((await choose(await linkAddress(busy.auth, 'apple'), 'apple-hidden')).error_code).toBe(
    'over_request_rate_limit',
  );
  // The refused link must not have cleared the empty account on the way: clearing happens inside
  // the change, which never ran.
  expect((await enter('apple-hidden', 'apple')).userId).toBe(emptyId);
  await choose(await linkAddress(other.auth, 'apple'), 'apple-hidden');
  // This time the empty account gave way, and its identity moved to the person who linked it.
  expect((await enter('apple-hidden', 'apple')).userId).toBe(other.userId);
  // Frees the identity, so that a later test can open a new account with it that has no other way
  // in.
  server.services.accounts.removeAccount(other.userId);

  const [identity] = (await auth.getUserIdentities()).data?.identities ?? [];
  expect(identity).toMatchObject({ provider: 'google', user_id: userId });
  if (identity) expect((await auth.unlinkIdentity(identity)).error).toBeNull();
  expect((await auth.getUserIdentities()).data?.identities).toEqual([]);
});

it.each([
  ['google', 'google-layla', 'layla@gmail.test'],
  ['apple', 'apple-layla', 'layla@icloud.test'],
] as const)('keeps out who was unlinked from %s, until linked again from within', async (provider, subject, email) => {
  const { accounts } = server.services;
  // Earlier tests may have left an account with this address; without it, the identity starts out
  // belonging to nobody.
  const formerOwner = accounts.findAccount({ email });
  if (formerOwner) accounts.removeAccount(formerOwner.id);
  const { auth, userId = '' } = await server.makePerson();
  await choose(await linkAddress(auth, provider), subject);
  expect((await enter(subject, provider)).userId).toBe(userId);
  expect(await unlink(auth, provider)).toBeUndefined();

  // Also while the account has another address: a new one would be empty, and hold on to the identity.
  expect((await enter(subject, provider)).error_code).toBe('identity_unlinked');
  // Even holding the identity's own address doesn't let it back in, as the account is the one it
  // was unlinked from.
  accounts.setContact(userId, { email });
  expect((await enter(subject, provider)).error_code).toBe('identity_unlinked');
  const { access_token = '' } = await choose(await linkAddress(auth, provider), subject);
  expect(access_token).not.toBe('');
  expect((await enter(subject, provider)).userId).toBe(userId);

  // Whoever opens an account with the identity's address can use it there, and so can anybody once the former is gone.
  expect(await unlink(auth, provider)).toBeUndefined();
  accounts.setContact(userId, { email: `former-${email}` });
  const { id: otherId } = await accounts.createAccount({ email, confirmed: true });
  // The unlinking is judged against the account that has the address now, and this one never
  // unlinked anything.
  expect((await enter(subject, provider)).userId).toBe(otherId);
  accounts.removeAccount(otherId);
  // With that account gone, no owner is found by address, and the unlinking from the first
  // account, which still exists, counts again.
  expect((await enter(subject, provider)).error_code).toBe('identity_unlinked');
  accounts.removeAccount(userId);
  // Rules out both an error, which leaves the user id undefined, and a return to the removed
  // account: a new one was opened.
  expect([undefined, userId]).not.toContain((await enter(subject, provider)).userId);
});

it('leaves nobody with only an address that Apple made up', async () => {
  const { auth } = await enter('apple-hidden', 'apple');
  expect(await unlink(auth, 'apple')).toBe('single_identity_not_deletable');
  await auth.updateUser({ phone: '+963944700031' });
  // The phone number only becomes a way in once its code is confirmed; `readCode` takes the number
  // without the plus.
  await auth.verifyOtp({ type: 'phone_change', phone: '+963944700031', token: server.readCode('963944700031') });
  expect(await unlink(auth, 'apple')).toBeUndefined();
  // Now the phone is the last way in, so it is kept just as the Apple identity was before.
  expect(await unlink(auth, 'phone')).toBe('single_identity_not_deletable');
});
