/*
 * Drives the sign-in routes through the Supabase client, and in places through the services behind
 * them, against one running test server. `signUp` and `signIn` go through a password, `person`
 * gets its session without one, and `renew` trades in a refresh token from a fresh client. Time is
 * moved with `wait` instead of being slept through, which reaches the server because it runs in
 * the same process. Server and database are shared by the tests, so each works with accounts of
 * its own; otherwise the limits used up by one would reach the next.
 */
import { foldEmail } from '@quorvelane/domain/foldEmail';
import type { GoTrueClient } from '@supabase/auth-js';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { makeVisitors } from '../test/makeVisitors.ts';
import { makeAuthClient, startTestServer, type TestServer } from '../test/startTestServer.ts';

const PASSWORD = 'correct horse';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
// The clock is shared as well: left ahead, it would make the next test start hours later.
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Without fake timers this replaces only `Date`, so network and timeouts go on as usual. The clock
 * then stands still until the next call, and calls add up: 3600 and then 600 make 4200 seconds.
 */
const wait = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

const signUp = async (email: string) => {
  const auth = makeAuthClient(server.url);
  const asked = await auth.signUp({ email, password: PASSWORD });
  // A sign-up alone opens no session; that takes the code sent to the address.
  expect(asked).toMatchObject({ error: null, data: { session: null } });
  const token = server.readCode(foldEmail(email));
  const { data, error } = await auth.verifyOtp({ type: 'email', email, token });
  if (error || !data.session) throw error ?? new Error('No session');
  return { auth, session: data.session };
};

/** Signed in without the slow work on a password. */
const person = async () => {
  const { auth, email } = await server.makePerson();
  const session = (await auth.getSession()).data.session;
  if (!session) throw new Error('No session');
  return { auth, email, session };
};

const signIn = async (email: string, password = PASSWORD) => {
  const auth = makeAuthClient(server.url);
  const { data, error } = await auth.signInWithPassword({ email, password });
  return { auth, code: error?.code, status: error?.status, session: data.session };
};

/** The new refresh token, or what the client says of the refusal. */
const renew = async (refreshToken: string | undefined) => {
  const client = makeAuthClient(server.url);
  const { data, error } = await client.refreshSession({ refresh_token: refreshToken ?? '' });
  // The client turns a session that is gone into an error of its own that has no code, hence the
  // fall back to its name, as in "AuthSessionMissingError".
  return error ? (error.code ?? error.name) : data.session?.refresh_token;
};

it('carries one session from sign-up to sign-out', async () => {
  // The invisible direction marks, the capitals and the space at the end must not become part of
  // the address.
  const { auth, session } = await signUp('\u2066Rana@Clinic.test\u2069 ');
  expect(session.user.email).toBe('rana@clinic.test');
  const { data: first } = await auth.getClaims();
  expect(first?.header.alg).toBe('ES256');
  expect(first?.claims).toMatchObject({ sub: session.user.id, aal: 'aal1', mfa_enabled: false });

  wait(3600);
  const renewed = (await auth.refreshSession()).data.session;
  expect(renewed?.refresh_token).not.toBe(session.refresh_token);
  const { data: second } = await auth.getClaims();
  // A renewal replaces the tokens but neither the session nor the record of how the person signed
  // in.
  expect(second?.claims).toMatchObject({ session_id: first?.claims.session_id, amr: first?.claims.amr });
  expect((await auth.getUser()).data.user?.id).toBe(session.user.id);

  expect((await auth.signOut({ scope: 'local' })).error).toBeNull();
  expect(await renew(renewed?.refresh_token)).toBe('AuthSessionMissingError');
  // The clock has stood still since the renewal, so this token has not expired: it is refused
  // because its session has ended.
  expect(await server.services.accounts.verifyAccessToken(renewed?.access_token ?? '')).toBeUndefined();
});

it('gives every new account its preferences and profile', async () => {
  const { session } = await person();
  const { rows } = server.services;
  expect(rows.find('user_preferences', { user_id: session.user.id })).toHaveLength(1);
  expect(rows.find('user_profiles', { user_id: session.user.id })).toHaveLength(1);
});

// The two bad numbers get different codes: one without its country is told so, while one that has
// a country but too few digits just fails validation.
it.each([
  ['a short password', { email: 'short@clinic.test', password: '12345' }, 'weak_password'],
  ['something that is no address', { email: 'clinic', password: PASSWORD }, 'email_address_invalid'],
  ['an address without end', { email: `a@${'b'.repeat(300)}.test`, password: PASSWORD }, 'email_address_invalid'],
  ['a number without its country', { phone: '0944 123 456', password: PASSWORD }, 'phone_country_code_missing'],
  ['a number that is too short', { phone: '+963 94', password: PASSWORD }, 'validation_failed'],
])('refuses a sign-up with %s', async (_case, credentials, code) => {
  const { data, error } = await makeAuthClient(server.url).signUp(credentials);
  expect(error?.code).toBe(code);
  expect(data.session).toBeNull();
});

it('says the same of a wrong password and of an unknown account', async () => {
  await signUp('known@clinic.test');
  // Both answers are held against this one object, so that neither code nor status tells whether
  // the account exists.
  const refusal = { code: 'invalid_credentials', status: 400, session: null };
  expect(await signIn('known@clinic.test', 'wrong')).toMatchObject(refusal);
  expect(await signIn('unknown@clinic.test')).toMatchObject(refusal);
});

it('stops guessing after ten wrong passwords, for a while', async () => {
  await signUp('guessed@clinic.test');
  // All twelve are sent at once, so the limit must count a guess before its comparison is done.
  // Ten are compared and two are turned away; after that even the right password is refused until
  // the five minutes are over.
  const guesses = await Promise.all(Array.from({ length: 12 }, () => signIn('guessed@clinic.test', 'guess')));
  expect(guesses.filter(({ status }) => status === 429)).toHaveLength(2);
  expect(await signIn('guessed@clinic.test')).toMatchObject({ code: 'over_request_rate_limit' });
  wait(5 * 60);
  expect((await signIn('guessed@clinic.test')).session).not.toBeNull();
});

it('keeps the owner in while somebody guesses elsewhere, and stops guesses from everywhere', async () => {
  // Passwords take their time, in which others could be tried.
  wait(0);
  const { email } = await server.makePerson({ password: PASSWORD });
  const post = makeVisitors(server);
  const signInFrom = async (address: string, password: string) =>
    (await post(address, '/token?grant_type=password', { email, password })).status;
  // The answers arrive in no fixed order, so they are sorted: ten times 400, then 429.
  const guessFrom = (address: string) =>
    Promise.all(Array.from({ length: 11 }, () => signInFrom(address, 'guess'))).then((answers) => answers.sort());

  expect(await guessFrom('192.0.2.1')).toEqual([...Array(10).fill(400), 429]);
  // The right password does not help at an address that has used up its guesses, while the owner
  // still gets in from another one.
  expect(await signInFrom('192.0.2.1', PASSWORD)).toBe(429);
  expect(await signInFrom('198.51.100.1', PASSWORD)).toBe(200);

  // Each address has its own ten guesses, but the account also has a total. Three addresses have
  // used it up, so the fourth is refused at its very first guess.
  for (const address of ['192.0.2.2', '192.0.2.3']) await guessFrom(address);
  expect(await signInFrom('192.0.2.4', 'guess')).toBe(429);
});

it('gives two tabs the same successor, and ends the session of a copied token', async () => {
  const { session } = await person();
  wait(3600);
  // Both requests carry the same token at the same moment, as two tabs with a shared storage
  // would.
  const [one, other] = await Promise.all([renew(session.refresh_token), renew(session.refresh_token)]);
  expect(one).toBe(other);

  wait(3600);
  const second = await renew(one);
  // The order of tokens is the first one, `one`, `second`. Repeating `one` is harmless, as its
  // answer may have been lost. The first token is two steps behind after an hour, which counts as
  // a copy and ends the session, so that even `second`, the newest, is refused.
  expect(await renew(one)).toBe(second);
  expect(await renew(session.refresh_token)).toBe('refresh_token_already_used');
  expect(await renew(second)).toBe('AuthSessionMissingError');
});

it('knows a browser that died after many renewals, and had stored none of the last minute', async () => {
  const { session } = await person();
  wait(3600);
  // This answer is lost with the network, which is away for a while.
  await renew(session.refresh_token);
  wait(600);
  // The browser starts again from the token it had stored, and each answer feeds the next renewal.
  // The clock stands still meanwhile, so all five fall into one moment.
  for (let last: string | undefined = session.refresh_token, count = 0; count < 5; count += 1) last = await renew(last);
  wait(60);
  // The middle part of a refresh token is its count. It is 1 here, not 6: the session goes on from
  // the token that the browser still had.
  expect(await renew(session.refresh_token)).toMatch(/^[^.]+\.1\./);
});

it('refuses tokens that it did not make', async () => {
  const { session } = await person();
  const [id, count, seal] = session.refresh_token.split('.');
  // The count is raised but the seal stays that of the old count, so the two no longer fit
  // together.
  expect(await renew(`${id}.${Number(count) + 1}.${seal}`)).toBe('refresh_token_not_found');
  expect(await renew('nonsense')).toBe('refresh_token_not_found');

  const [header, , signature] = session.access_token.split('.');
  const claims = JSON.parse(Buffer.from(session.access_token.split('.')[1] ?? '', 'base64url').toString());
  // Only the claims are exchanged; header and signature stay genuine. The real token is checked
  // first, so having accepted it must not help the changed one.
  const forged = Buffer.from(JSON.stringify({ ...claims, aal: 'aal2' })).toString('base64url');
  const { accounts } = server.services;
  expect(await accounts.verifyAccessToken(session.access_token)).toMatchObject({ aal: 'aal1' });
  expect(await accounts.verifyAccessToken(`${header}.${forged}.${signature}`)).toBeUndefined();
  // One second more than an hour. The token was accepted just before, and being remembered must
  // not outlast its expiry.
  wait(3601);
  expect(await accounts.verifyAccessToken(session.access_token)).toBeUndefined();
});

it('tells a device that its owner signed it out from another one', async () => {
  const lost = await signUp('owner@clinic.test');
  const { auth } = await signIn('owner@clinic.test');
  await auth.signOut({ scope: 'others' });
  // A session ended from elsewhere answers "session_revoked", unlike one that the device signed
  // out itself, so the device can tell its owner why.
  expect(await renew(lost.session.refresh_token)).toBe('session_revoked');
  expect((await lost.auth.getUser()).error?.code).toBe('session_revoked');
  expect((await auth.getUser()).error).toBeNull();
});

it('changes a password only for who knows the old one, and signs other devices out', async () => {
  const other = await signUp('change@clinic.test');
  const { auth } = await signIn('change@clinic.test');
  const change = async (current_password?: string) =>
    (await auth.updateUser({ password: 'new password', current_password })).error?.code;
  expect(await change()).toBe('current_password_required');
  expect(await change('wrong')).toBe('current_password_invalid');
  expect(await change(PASSWORD)).toBeUndefined();
  // The device that made the change is not meant to lose its session; this is the other one.
  expect(await renew(other.session.refresh_token)).toBe('session_revoked');
  expect((await signIn('change@clinic.test')).code).toBe('invalid_credentials');
  expect((await signIn('change@clinic.test', 'new password')).session).not.toBeNull();
});

it('lets nobody who is in the account guess its password, over all sessions together', async () => {
  const { userId } = await server.makePerson({ password: PASSWORD });
  const { accounts } = server.services;
  // Every comparison fails at once, without the slow hashing, so that the answers depend on the
  // limit alone.
  const compare = vi.spyOn(accounts, 'hasPassword').mockResolvedValue(false);
  const guess = async () => {
    const auth = makeAuthClient(server.url);
    await auth.setSession(await accounts.startSession(accounts.requireAccount(userId), 'otp'));
    return (await auth.updateUser({ password: 'new password', current_password: 'guess' })).error?.code;
  };
  // Each of the fifteen guesses comes from a new session. Ten reach the comparison, so the count
  // belongs to the account and not to the session.
  const answers = await Promise.all(Array.from({ length: 15 }, guess));
  compare.mockRestore();
  expect(answers.filter((code) => code === 'current_password_invalid')).toHaveLength(10);
});

it('ends what was begun with the old password once a new one is set', async () => {
  const { auth, email, userId } = await server.makePerson({ password: PASSWORD });
  const thief = await signIn(email);
  const phone = '+963944800099';
  // The change of number is begun here but its code is not entered until the password is new.
  expect((await thief.auth.updateUser({ phone })).error).toBeNull();

  const { accounts } = server.services;
  const checked = accounts.hasPassword(accounts.findAccount({ id: userId }), PASSWORD);
  // The password is taken away while its comparison is still running. It was right when asked, but
  // `hasPassword` reads the stored hash again afterwards and finds another.
  server.services.store.sqlite.prepare('update accounts set password_hash = null where id = ?').run(userId);
  expect(await checked).toBe(false);

  // The account has no password at this point, which is why none has to be given as the current
  // one.
  expect((await auth.updateUser({ password: 'new password' })).error).toBeNull();
  const token = server.readCode(phone.slice(1));
  const taken = await makeAuthClient(server.url).verifyOtp({ type: 'phone_change', phone, token });
  expect(taken.error?.code).toBe('otp_expired');
});

it.each([
  ['a new password', (auth: GoTrueClient) => auth.updateUser({ password: 'new password', current_password: PASSWORD })],
  ['a sign-out everywhere', (auth: GoTrueClient) => auth.signOut({ scope: 'global' })],
])('refuses codes that were sent before %s', async (_, happen) => {
  const { auth, email } = await server.makePerson({ password: PASSWORD });
  const ask = {
    email: () => makeAuthClient(server.url).signInWithOtp({ email }),
    recovery: () => makeAuthClient(server.url).resetPasswordForEmail(email),
  };
  const enter = async (type: keyof typeof ask, token: string) =>
    (await makeAuthClient(server.url).verifyOtp({ type, email, token })).error?.code;
  const seen: [keyof typeof ask, string][] = [];
  // One after the other: both codes go to the same address, so each is read before the next is
  // sent.
  for (const type of ['email', 'recovery'] as const) {
    await ask[type]();
    seen.push([type, server.readCode(email)]);
  }
  expect((await happen(auth)).error).toBeNull();
  for (const [type, token] of seen) expect(await enter(type, token)).toBe('otp_expired');
  // A code asked for afterwards works, so the account is not barred from codes, only rid of the
  // old ones.
  await ask.email();
  expect(await enter('email', server.readCode(email))).toBeUndefined();
});

it('refuses a request that changes address and password at once', async () => {
  const { auth } = await person();
  const { error } = await auth.updateUser({ email: 'else@clinic.test', password: 'new password' });
  expect(error?.code).toBe('validation_failed');
});

it('keeps people signed in over a restart', async () => {
  const { auth, session } = await person();
  // The access token from before must still pass, which needs the signing key to be read back from
  // the database instead of made anew.
  await server.restart();
  expect((await auth.getUser()).data.user?.id).toBe(session.user.id);
  expect((await auth.refreshSession()).error).toBeNull();
});
