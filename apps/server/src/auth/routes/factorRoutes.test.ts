/*
 * Drives the second-factor routes against a running server that is started once for these tests.
 * Steps go through the auth client, or, where the sender's address or the device cookie matters,
 * through raw posts from several visitors. A helper makes people whose authenticator app is
 * already confirmed, so that a later sign-in with their password owes a second factor. Codes,
 * challenges, limits and unfinished set-ups depend on time, which the tests move on by mocking the
 * clock instead of waiting. Accounts and sent messages outlive a single test, so each test makes
 * its own people.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { setPlatformRoles } from '../../operators/platformGrants.ts';
import { makeAuthenticator } from '../../test/makeAuthenticator.ts';
import { makeOperator, showFactor } from '../../test/makeOperator.ts';
import { makeVisitors } from '../../test/makeVisitors.ts';
import { makeAuthClient, startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';
import { totpCode } from '../secondFactors/totp.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
// The mocked date holds for the whole process: without this, the hours that one test skips would
// carry over into the next.
afterEach(() => {
  vi.useRealTimers();
});

const PASSWORD = 'correct horse';
/**
 * Date.now() reads the clock that is already mocked, so calls add up: pass(30) twice is one
 * minute. As no fake timers are switched on, Date alone is mocked, and the timers that requests
 * rely on keep running.
 */
const pass = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);
const claimsOf = async ({ auth }: Pick<TestPerson, 'auth'>) => (await auth.getClaims()).data?.claims;

/** With an authenticator app, whose next code is still to come. */
const makeCarefulPerson = async () => {
  const person = await server.makePerson({ password: PASSWORD });
  const { data } = await person.auth.mfa.enroll({ factorType: 'totp', friendlyName: 'هاتفي' });
  if (!data) throw new Error('Not enrolled');
  const { secret } = data.totp;
  const { error } = await person.auth.mfa.challengeAndVerify({ factorId: data.id, code: totpCode(secret) });
  expect(error).toBeNull();
  // The set-up has spent the code of the current 30-second step: its number is kept as last_step,
  // and a code of that step or an earlier one is refused as totp_code_used. One step later, code()
  // gives an unspent one.
  pass(30);
  // A function, not a value, because the code must fit the clock at the moment it is typed.
  return { ...person, factorId: data.id, code: () => totpCode(secret) };
};

/**
 * A client of its own means a session of its own, apart from the one that the person already has.
 * For somebody with a verified factor it stays at aal1 until that factor is shown.
 */
const signIn = async (email: string) => {
  const auth = makeAuthClient(server.url);
  await auth.signInWithPassword({ email, password: PASSWORD });
  return auth;
};

it('lets no operator remove their last second factor', async () => {
  const operator = await makeOperator(server, { roles: ['superadmin_support'] });
  const { mfa } = operator.auth;
  // The client's list by type holds verified factors alone; unfinished ones appear under `all`.
  // That is why the list still equals [first] below while a second phone is being set up.
  const factors = async () => (await mfa.listFactors()).data?.phone.map(({ id }) => id) ?? [];
  const [first = ''] = await factors();
  // One that was never finished protects nobody.
  const unfinished = await mfa.enroll({ factorType: 'phone', phone: '+963944000001', friendlyName: 'الهاتف الثاني' });
  // The route removes the factor first and looks afterwards whether a verified one is left. The
  // error thrown then must undo the whole transaction, which the unchanged list on the next line
  // proves.
  expect((await mfa.unenroll({ factorId: first })).error?.code).toBe('operator_factor_required');
  expect(await factors()).toEqual([first]);
  expect((await mfa.unenroll({ factorId: unfinished.data?.id ?? '' })).error).toBeNull();

  // Without a role the same request passes: the rule is tied to being an operator now, not to the
  // factor or the session.
  setPlatformRoles(server.services, operator.userId, []);
  expect((await mfa.unenroll({ factorId: first })).error).toBeNull();
});

it("changes an operator's factors only right after one was shown: a stranger may sit at the open console", async () => {
  const operator = await makeOperator(server);
  const { mfa } = operator.auth;
  const add = () => mfa.enroll({ factorType: 'phone', phone: '+963944000002', friendlyName: 'هاتف آخر' });
  const [{ id: factorId } = { id: '' }] = (await mfa.listFactors()).data?.phone ?? [];
  // Six minutes is past the 300 seconds for which a shown factor counts as recent, so both adding
  // and removing are refused although the session itself is a full one.
  await showFactor(server, operator, 6);
  expect((await add()).error?.code).toBe('reauthentication_needed');
  expect((await mfa.unenroll({ factorId })).error?.code).toBe('reauthentication_needed');
  await showFactor(server, operator);
  expect((await add()).error).toBeNull();

  const doctor = await server.makePerson();
  // The same age does no harm here: the check returns early for anybody who is not an operator,
  // before it looks at how old the factor is.
  await showFactor(server, doctor, 6);
  expect((await doctor.auth.mfa.enroll({ factorType: 'totp', friendlyName: 'تطبيق' })).error).toBeNull();
});

it('computes the TOTP codes of RFC 6238', () => {
  // RFC 6238, appendix B, cut to six digits.
  const secret = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ';
  // 59 seconds lie in step 1, as 59 / 30 is cut down to 1. The codes are compared as strings, so
  // the leading zero of 081804 has to survive.
  expect([59, 1_111_111_109, 20_000_000_000].map((seconds) => totpCode(secret, seconds * 1000))).toEqual([
    '287082',
    '081804',
    '353130',
  ]);
});

it('lets the password alone change nothing, until a second factor is shown', async () => {
  const { email, factorId, code, auth: own } = await makeCarefulPerson();
  // Begun in the full session, so that the password-only session below finds a set-up to finish.
  // If it could, a device of the thief's own would become the second factor.
  const unfinished = (await own.mfa.enroll({ factorType: 'webauthn' })).data?.id ?? '';
  const auth = await signIn(email);
  expect(await claimsOf({ auth })).toMatchObject({ aal: 'aal1', mfa_enabled: true });
  // The last refusal comes from another place than the two factor changes before it: a challenge
  // is open to half sessions, but not for a factor that is still unverified. For the verified one
  // it must stay open, or nobody could ever get past the password.
  const refusals = [
    await auth.updateUser({ email: 'thief@clinic.test' }),
    await auth.updateUser({ password: 'thief', current_password: PASSWORD }),
    await auth.mfa.unenroll({ factorId }),
    await auth.mfa.enroll({ factorType: 'totp' }),
    await auth.mfa.challenge({ factorId: unfinished }),
  ];
  expect(refusals.map(({ error }) => error?.code)).toEqual(refusals.map(() => 'insufficient_aal'));

  expect((await auth.mfa.listFactors()).data?.totp).toMatchObject([{ id: factorId, friendly_name: 'هاتفي' }]);
  expect((await auth.mfa.challengeAndVerify({ factorId, code: code() })).error).toBeNull();
  expect(await claimsOf({ auth })).toMatchObject({ aal: 'aal2', amr: [{ method: 'totp' }, { method: 'password' }] });
  // The level belongs to the session and not just to the token handed out by verify, so a renewed
  // token has to carry it too.
  await auth.refreshSession();
  expect(await claimsOf({ auth })).toMatchObject({ aal: 'aal2' });
});

it('takes each code once, and tells when a challenge is over', async () => {
  const { auth, factorId, code } = await makeCarefulPerson();
  const { data: challenge } = await auth.mfa.challenge({ factorId });
  const verify = async (typed: string, challengeId = challenge?.id ?? '') =>
    (await auth.mfa.verify({ factorId, challengeId, code: typed })).error?.code;
  const before = (await claimsOf({ auth }))?.amr;
  // Should the right code happen to be 000000, the other one is typed. A wrong answer leaves the
  // challenge open, which is why the next line can still use it.
  expect(await verify(code() === '000000' ? '111111' : '000000')).toBe('mfa_verification_failed');
  expect(await verify(code())).toBeUndefined();
  expect((await claimsOf({ auth }))?.amr).not.toEqual(before);
  // A right answer ends its challenge, and the challenge is looked up before the code is judged.
  // So this says expired, and the reuse of the code shows only with a new challenge, on the next
  // line.
  expect(await verify(code())).toBe('mfa_challenge_expired');
  expect((await auth.mfa.challengeAndVerify({ factorId, code: code() })).error?.code).toBe('totp_code_used');
  pass(30);
  expect((await auth.mfa.challengeAndVerify({ factorId, code: code() })).error).toBeNull();
  pass(30);
  // The code is computed after the wait and would be right by then, so the refusal can come only
  // from the age of the challenge.
  const late = (await auth.mfa.challenge({ factorId })).data?.id;
  pass(15 * 60);
  expect(await verify(code(), late)).toBe('mfa_challenge_expired');
});

it('limits wrong codes over all challenges together', async () => {
  const { auth, factorId, code } = await makeCarefulPerson();
  const guess = async (typed: string) => (await auth.mfa.challengeAndVerify({ factorId, code: typed })).error?.code;
  // A right answer clears the count of this session, so the ten tries start from zero here.
  expect(await guess(code())).toBeUndefined();
  // One that was used is a wrong one, too.
  expect(await guess(code())).toBe('totp_code_used');
  // Nine wrong ones and the used code before them make ten, the whole allowance. The next try is
  // refused even with a right, unspent code, because tries are counted before they are judged; 30
  // seconds are far too short for the hour that gives one back.
  for (let tries = 1; tries < 10; tries++) expect(await guess('none')).toBe('mfa_verification_failed');
  pass(30);
  expect(await guess(code())).toBe('over_request_rate_limit');
});

it('lets nobody who has stolen the password guess the second factor, and the owner always in', async () => {
  const { accounts } = server.services;
  const { email, userId, factorId, code } = await makeCarefulPerson();
  const post = makeVisitors(server);
  const signInFrom = async (address: string, cookie?: string) => {
    // An answer without a new cookie keeps the one the device had, as a browser would.
    const answer = await post(address, '/token?grant_type=password', { email, password: PASSWORD }, { cookie });
    return { cookie: answer.cookie ?? cookie, accessToken: answer.body.access_token };
  };
  const enter = async (address: string, device: { cookie?: string; accessToken?: string }, typed: string) => {
    const challenge_id = (await post(address, `/factors/${factorId}/challenge`, {}, device)).body.id;
    return post(address, `/factors/${factorId}/verify`, { challenge_id, code: typed }, device);
  };
  /** Over many sessions at once. Answers how many guesses were judged. */
  const guessFrom = async (address: string) => {
    const guess = async () => {
      // Each guess gets a session of its own that has shown just the password, and sends no
      // cookie. Were the tries counted by session, all 15 would be judged; instead they share
      // those of the network and of the account.
      const { access_token } = await accounts.startSession(accounts.requireAccount(userId), 'password');
      return (await enter(address, { accessToken: access_token }, 'none')).status;
    };
    const answers = await Promise.all(Array.from({ length: 15 }, guess));
    return answers.filter((status) => status !== 429).length;
  };

  const HOME = '198.51.100.1';
  const passwordOnly = await signInFrom(HOME);
  // The password earns no device cookie. It comes with the right second factor, so a thief of the
  // password cannot pass for a known device.
  expect(passwordOnly.cookie).toBeUndefined();
  const { cookie, status } = await enter(HOME, passwordOnly, code());
  expect(status).toBe(200);

  // Of 15 guesses, the network's allowance lets 10 through. They also use up 10 of the 20 that all
  // strangers share for this account and password.
  expect(await guessFrom('192.0.2.1')).toBe(10);
  pass(30);
  // One thief leaves room for a device that the account doesn't know yet, and thieves everywhere for those it knows.
  expect((await enter(HOME, await signInFrom(HOME), code())).status).toBe(200);
  // The second network takes the other 10 of the 20, so the third finds none left, although its
  // own allowance is untouched. The first must finish before the second starts for these numbers
  // to hold.
  expect([await guessFrom('192.0.2.2'), await guessFrom('192.0.2.3')]).toEqual([10, 0]);
  pass(30);
  // Without the cookie, the owner is one more stranger and is shut out with them. With it, the
  // next line counts against the device instead, and the same code still works because the refused
  // try was never judged.
  expect((await enter(HOME, await signInFrom(HOME), code())).status).toBe(429);
  expect((await enter(HOME, await signInFrom(HOME, cookie), code())).status).toBe(200);
  // On a new phone, the owner comes in by a code to their address, which no thief of a password can read.
  await post(HOME, '/otp', { email });
  // This session did not come by password, so its tries are counted under another key than the
  // thieves' and the allowance is fresh.
  const byCode = await post(HOME, '/verify', { type: 'email', email, token: server.readCode(email) });
  pass(30);
  expect((await enter(HOME, { accessToken: byCode.body.access_token }, code())).status).toBe(200);

  let judged = 0;
  for (let hour = 1; hour <= 24; hour++) {
    pass(60 * 60);
    judged += await guessFrom(`192.0.2.${10 + hour}`);
  }
  expect(judged).toBeLessThanOrEqual(24);
});

it('ends the sessions that have shown only the password', async () => {
  const { email, factorId, auth, code } = await makeCarefulPerson();
  // Opened before the other session shows its factor: the right answer there must end this one,
  // which may belong to a thief.
  const half = await signIn(email);
  await auth.mfa.challengeAndVerify({ factorId, code: code() });
  expect((await half.getUser()).error?.code).toBe('session_revoked');
});

it('sends one code to a phone for two challenges at once', async () => {
  const { auth } = await server.makePerson();
  const refused = await auth.mfa.enroll({ factorType: 'phone', phone: '0944800001' });
  expect(refused.error?.code).toBe('phone_country_code_missing');
  // Spaces are dropped and the plus sign too: the code is read below under the bare digits.
  const { data } = await auth.mfa.enroll({ factorType: 'phone', phone: '+963 944 800 001' });
  const factorId = data?.id ?? '';
  const first = await auth.mfa.challenge({ factorId });
  const code = server.readCode('963944800001');
  await auth.mfa.challenge({ factorId });
  expect(server.readCode('963944800001')).toBe(code);
  // Codes belong to the factor and not to a challenge, so the code sent for either one answers the
  // first.
  expect((await auth.mfa.verify({ factorId, challengeId: first.data?.id ?? '', code })).error).toBeNull();
  expect(await claimsOf({ auth })).toMatchObject({ aal: 'aal2', mfa_enabled: true });
});

it('sends a number’s owner every code, however many strangers call the number theirs', async () => {
  const phone = '963944800002';
  const owner = await server.makePerson({ password: PASSWORD });
  const addPhone = async ({ auth }: Pick<TestPerson, 'auth'>) =>
    (await auth.mfa.enroll({ factorType: 'phone', phone: `+${phone}` })).data?.id ?? '';
  const factorId = await addPhone(owner);
  // Gives undefined when the code was taken, else the code of the refusal, whether it came from
  // the challenge or from the answer.
  const enterCode = async ({ auth }: Pick<TestPerson, 'auth'>) => {
    const { data, error } = await auth.mfa.challenge({ factorId });
    if (error) return error.code;
    const answer = { factorId, challengeId: data.id, code: server.readCode(phone) };
    return (await auth.mfa.verify(answer)).error?.code;
  };
  expect(await enterCode(owner)).toBeUndefined();

  const sent = () => server.services.outbox.list().filter(({ to }) => to === phone).length;
  for (let strangers = 0; strangers < 4; strangers++) {
    const stranger = await server.makePerson();
    const id = await addPhone(stranger);
    for (let tries = 0; tries < 8; tries++) {
      pass(31);
      await stranger.auth.mfa.challenge({ factorId: id });
    }
  }
  // Ten at once, and one more every six minutes.
  expect(sent()).toBe(12);
  expect(await enterCode(owner)).toBeUndefined();
  // Two different cases: above, a full session asks under the owner's account; here a new sign-in
  // that still owes the factor asks as a stranger to it. The strangers' use of the number must
  // block neither.
  expect(await enterCode({ auth: await signIn(owner.email) })).toBeUndefined();
});

it('ends no code of a phone for the guesses of a thief elsewhere who has the password', async () => {
  const phone = '963944800003';
  const { auth, email } = await server.makePerson({ password: PASSWORD });
  const factorId = (await auth.mfa.enroll({ factorType: 'phone', phone: `+${phone}` })).data?.id ?? '';
  const first = (await auth.mfa.challenge({ factorId })).data?.id ?? '';
  // The phone has to be verified first: sessions by password could not get a challenge for an
  // unfinished factor.
  await auth.mfa.verify({ factorId, challengeId: first, code: server.readCode(phone) });

  const post = makeVisitors(server);
  const enterFrom = async (address: string) => {
    const { body } = await post(address, '/token?grant_type=password', { email, password: PASSWORD });
    const device = { accessToken: body.access_token };
    const challenge_id = (await post(address, `/factors/${factorId}/challenge`, {}, device)).body.id;
    return async (code: string) =>
      (await post(address, `/factors/${factorId}/verify`, { challenge_id, code }, device)).status;
  };
  const enter = await enterFrom('198.51.100.1');
  const guess = await enterFrom('192.0.2.1');
  // 422 means judged and found wrong, not held back: five are below the ten tries of a network.
  // The check of the code is told which network guesses, so these must not spend the code for the
  // other address.
  for (let tries = 0; tries < 5; tries++) expect(await guess('none')).toBe(422);
  expect(await enter(server.readCode(phone))).toBe(200);
});

it('sends those who run the service a code every five minutes, the whole afternoon', async () => {
  const operator = await makeOperator(server);
  const [{ id: factorId } = { id: '' }] = (await operator.auth.mfa.listFactors()).data?.phone ?? [];
  const codes = new Set<string>();
  // 72 rounds, each with one wrong and one right answer. The right one has to clear the wrong
  // ones: at twelve an hour against one given back, the ten tries would be gone within the first
  // hour.
  for (let minutes = 0; minutes < 6 * 60; minutes += 5) {
    pass(5 * 60);
    const { data } = await operator.auth.mfa.challenge({ factorId });
    const code = server.readCode('963944000000');
    codes.add(code);
    const challengeId = data?.id ?? '';
    await operator.auth.mfa.verify({ factorId, challengeId, code: code === '000000' ? '1' : '000000' });
    expect((await operator.auth.mfa.verify({ factorId, challengeId, code })).error).toBeNull();
  }
  // Leaves room for one code of the 72 to come up twice by chance, but proves that new ones were
  // sent throughout.
  expect(codes.size).toBeGreaterThan(70);
});

it('names to the password alone no more of the phone than its last digits', async () => {
  const { auth, email } = await server.makePerson({ password: PASSWORD });
  const factorId = (await auth.mfa.enroll({ factorType: 'phone', phone: '+963944800009' })).data?.id ?? '';
  const challengeId = (await auth.mfa.challenge({ factorId })).data?.id ?? '';
  await auth.mfa.verify({ factorId, challengeId, code: server.readCode('963944800009') });

  const { data } = await makeAuthClient(server.url).signInWithPassword({ email, password: PASSWORD });
  expect(data.user?.factors).toMatchObject([{ id: factorId, phone_ending: '0009' }]);
  expect(JSON.stringify(data)).not.toContain('944800009');
});

it('takes a passkey for the second factor', async () => {
  const { auth } = await server.makePerson();
  const device = makeAuthenticator(server.url);
  const factorId = (await auth.mfa.enroll({ factorType: 'webauthn', friendlyName: 'مفتاح' })).data?.id ?? '';
  const page = { rpId: 'localhost', rpOrigins: [server.url] };
  /** In a browser the client hands on what the device answered, which knows its own JSON form. */
  const answer = async (type: 'create' | 'request', respond: (challenge: string) => object) => {
    // The challenge comes first, since its id is what the device has to sign. The kind it asks for
    // follows from the factor: to create while no passkey is stored, to use one afterwards.
    const { data } = await auth.mfa.challenge({ factorId, webauthn: page });
    const challengeId = data?.id ?? '';
    expect(data).toMatchObject({ type: 'webauthn', webauthn: { type } });
    const credential_response = { toJSON: () => respond(challengeId) } as never;
    const { error } = await auth.mfa.verify({
      factorId,
      challengeId,
      webauthn: { ...page, type, credential_response },
    });
    return error?.code;
  };
  expect(await answer('create', device.create)).toBeUndefined();
  // Another device names another credential, which counts as a plain wrong answer. The next one is
  // the right credential with a counter that has not risen, and fails in the check of the passkey
  // itself, hence the different code.
  expect(await answer('request', makeAuthenticator(server.url).get)).toBe('mfa_verification_failed');
  expect(await answer('request', (challenge) => device.get(challenge, { signCount: 7 }))).toBe(
    'webauthn_verification_failed',
  );
  expect(await answer('request', device.get)).toBeUndefined();
  // Two entries and no more: creating the passkey and using it count as one method, listed before
  // the one that the person signed in with.
  expect(await claimsOf({ auth })).toMatchObject({ aal: 'aal2', amr: [{ method: 'mfa/webauthn' }, {}] });
});

it('lets the set-up of a factor begin again, and forgets one that was never finished', async () => {
  const { auth } = await server.makePerson();
  const enroll = (friendlyName: string) => auth.mfa.enroll({ factorType: 'totp', friendlyName });
  const list = async () => (await auth.mfa.listFactors()).data?.all.map(({ id }) => id);
  await enroll('هاتفي');
  // The same name again replaces the unfinished set-up, so the secret of the first is of no use
  // any more. Once verified, the factor keeps its name, and a third attempt conflicts.
  const { data } = await enroll('هاتفي');
  expect(await list()).toEqual([data?.id]);
  await auth.mfa.challengeAndVerify({ factorId: data?.id ?? '', code: totpCode(data?.totp.secret ?? '') });
  expect((await enroll('هاتفي')).error?.code).toBe('mfa_factor_name_conflict');
  await enroll('لوحي');
  expect(await list()).toHaveLength(2);
  pass(24 * 60 * 60);
  await auth.refreshSession();
  // A day later the unfinished one is gone, and the verified one stays. `all` is read because the
  // lists by type would hide unfinished factors from the start.
  expect(await list()).toEqual([data?.id]);
});

it('asks for nothing more once the last factor is gone', async () => {
  const { auth, factorId, email } = await makeCarefulPerson();
  expect((await auth.mfa.unenroll({ factorId })).error).toBeNull();
  // Claims are fixed in a token when it is issued, so the lowered level shows after a refresh.
  await auth.refreshSession();
  expect(await claimsOf({ auth })).toMatchObject({ aal: 'aal1', mfa_enabled: false });
  expect(await claimsOf({ auth: await signIn(email) })).toMatchObject({ mfa_enabled: false });
});

it('keeps the clinic closed to whoever owes the second factor', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const { auth, api, userId } = members.rana;
  const { data } = await auth.mfa.enroll({ factorType: 'totp' });
  await auth.mfa.challengeAndVerify({ factorId: data?.id ?? '', code: totpCode(data?.totp.secret ?? '') });
  const chair = { operation: 'insert', table_name: 'chairs', value: { organization_id: organizationId } } as const;
  const id = randomUUID();
  const transactions = [{ id: 1, changes: [{ ...chair, id, row_id: id, client_change_id: 1 }] }];
  // The upload has to succeed once, or the refusal of the very same transactions below could be
  // due to their content.
  await expect(api.sync.upload.mutate({ transactions })).resolves.toMatchObject({ result: { status: 'success' } });

  const { accounts } = server.services;
  // Puts a session that has shown just the password into the same client, so the person, the
  // clinic and the role stay as they were and the assurance alone differs.
  await auth.setSession(await accounts.startSession(accounts.requireAccount(userId), 'password'));
  const refusal = { data: { code: 'FORBIDDEN', assuranceReason: 'mfa_required' } };
  await expect(api.sync.upload.mutate({ transactions })).rejects.toMatchObject(refusal);
  await expect(api.powersync.credentials.mutate()).rejects.toMatchObject(refusal);
});
