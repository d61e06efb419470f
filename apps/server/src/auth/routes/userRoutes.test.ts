/*
 * Drives a running server through the Supabase auth client, and through plain requests where raw
 * tokens are needed, to check how accounts gain, change and lose their ways to sign in. One server
 * is shared by all tests but the last, so accounts and outbox messages pile up from test to test.
 * Tests therefore work with new people, random addresses or fixed phone numbers, and a number may
 * come up again once an earlier test has released it. Codes are read back from what the server
 * sent, so a step that asks for a code has to come before the step that reads it.
 */
import { randomUUID } from 'node:crypto';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import type { GoTrueClient } from '@supabase/auth-js';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { platformGrantsOf } from '../../operators/platformGrants.ts';
import { makeAuthenticator } from '../../test/makeAuthenticator.ts';
import { showFactor } from '../../test/makeOperator.ts';
import { makeAuthClient, startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';
import { changeWaysIn } from '../changeWaysIn.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * Random, because the tests share one server and an address left over from another test would
 * already belong to an account.
 */
const newEmail = () => `${randomUUID()}@clinic.test`;
/**
 * Asks the server, so it shows the account as stored and not what the client remembers. It needs
 * no more than a client, which lets a test without a TestPerson use it.
 */
const userOf = async ({ auth }: Pick<TestPerson, 'auth'>) => (await auth.getUser()).data.user;
/**
 * Reads the token the client holds, without asking the server about the user. Comparing it before
 * and after a step shows whether the session was replaced.
 */
const sessionOf = async ({ auth }: TestPerson) => (await auth.getSession()).data.session?.access_token;

it('changes an address only when both the old and the new one agree, and keeps the session', async () => {
  const person = await server.makePerson();
  const { auth, email: old } = person;
  const email = newEmail();
  const session = await sessionOf(person);
  // Gives the error code, or undefined on success. The default token is evaluated at every call,
  // so it is the code to be read for that address at that moment; passing one explicitly replays
  // an earlier code.
  const confirm = async (address: string, token = server.readCode(address)) =>
    (await auth.verifyOtp({ type: 'email_change', email: address, token })).error?.code;

  // This code is left unused while the address changes, to be tried from the old mailbox at the
  // end.
  await auth.resetPasswordForEmail(old);
  const recovery = server.readCode(old);
  const wantedBefore = newEmail();
  // A first wish, which the next call replaces. The code sent for it must die with it, or an
  // address no longer wanted could still be confirmed.
  await auth.updateUser({ email: wantedBefore });
  expect((await auth.updateUser({ email })).error).toBeNull();
  expect(await userOf(person)).toMatchObject({ email: old, new_email: email });
  expect(await confirm(wantedBefore)).toBe('otp_expired');
  const first = server.readCode(old);
  expect(await confirm(old)).toBeUndefined();
  // The same code a second time: it was used up by the confirmation just before.
  expect(await confirm(old, first)).toBe('otp_expired');
  expect(await userOf(person)).toMatchObject({ email: old, new_email: email });

  // Asked again, only the address that has not agreed gets a new code.
  await auth.updateUser({ email });
  // Reading the same code as before shows that no newer one went to the old address. Its agreement
  // still counts, so the new address alone completes the change below.
  expect(server.readCode(old)).toBe(first);
  expect(await confirm(email)).toBeUndefined();
  const user = await userOf(person);
  expect(user?.email).toBe(email);
  expect(user?.new_email).toBeUndefined();
  expect(await sessionOf(person)).toBe(session);
  // Whoever still reads the old mailbox may have asked for a code there before.
  const { error } = await makeAuthClient(server.url).verifyOtp({ type: 'recovery', email: old, token: recovery });
  expect(error?.code).toBe('otp_expired');
  expect((await userOf(person))?.email).toBe(email);
});

it('adds a number once its code is entered, and takes it away', async () => {
  const person = await server.makePerson();
  const { auth } = person;
  expect((await auth.updateUser({ phone: '0944 700 001' })).error?.code).toBe('phone_country_code_missing');
  // Spaces are accepted here. From then on the number appears as digits without the plus, which is
  // how the codes are looked up and how the user shows it.
  await auth.updateUser({ phone: '+963 944 700 001' });
  expect((await userOf(person))?.phone).toBe('');
  // Enters the latest code for a number given without plus, checks that the account now has it,
  // and returns the phone identity, which unlinkIdentity needs.
  const confirm = async (phone: string) => {
    const token = server.readCode(phone);
    expect((await auth.verifyOtp({ type: 'phone_change', phone: `+${phone}`, token })).error).toBeNull();
    const user = await userOf(person);
    expect(user?.phone).toBe(phone);
    const identity = user?.identities?.find(({ provider }) => provider === 'phone');
    if (!identity) throw new Error('The number is no way to sign in');
    return identity;
  };
  // Kept although the next change replaces it, to play the part of an outdated view later on.
  const former = await confirm('963944700001');
  await auth.updateUser({ phone: '+963944700002' });
  const present = await confirm('963944700002');

  // A second tab may still show the former number.
  expect((await auth.unlinkIdentity(former)).error?.code).toBe('identity_not_found');
  // The identity of the present number works where the former one was not found, so removal goes
  // by identity and not by "whatever phone is there".
  expect((await auth.unlinkIdentity(present)).error).toBeNull();
  expect((await userOf(person))?.phone).toBe('');
});

it('tells the owner of a new number, also after many changes of another kind', async () => {
  const { auth, email, userId } = await server.makePerson();
  // The callback changes nothing; what counts is the notice each call causes. Of 40 calls, 30
  // notices reach the owner, so notices of this kind are capped.
  for (let changes = 0; changes < 40; changes++) changeWaysIn(server.services, userId, 'second_factor', () => {});
  const toOwner = () => server.services.outbox.list().filter(({ to }) => to === email);
  expect(toOwner()).toHaveLength(30);
  await auth.updateUser({ phone: '+963944700003' });
  await auth.verifyOtp({ type: 'phone_change', phone: '+963944700003', token: server.readCode('963944700003') });
  // The list starts with the newest message, so this is the notice that the phone number has
  // changed. It gets through although the cap above was reached.
  expect(toOwner()[0]?.text).toContain('تغيّر رقم هاتف حسابك');
});

/**
 * Puts a row straight into the store, past the routes. The id is random unless the row brings its
 * own, and the cast turns off the type check, so a column left out here goes unnoticed by the
 * compiler.
 */
const write = <T extends TableName>(table: T, row: Partial<StoredRow<T>>) =>
  server.services.store.transaction(() => server.services.rows.write(table, { id: randomUUID(), ...row } as never));

const now = new Date().toISOString();
// Each case gives the account one trait that marks it as in use. Without such a trait, a contact
// can move to another account, as a later test shows.
it.each<[string, (person: TestPerson) => unknown]>([
  ['works in a clinic', ({ userId }) => write('user_organization_associations', { user_id: userId })],
  ['has a name', ({ userId }) => write('user_profiles', { user_id: userId, last_name: 'الخطيب' })],
  ['is banned', ({ userId }) => write('user_bans', { user_id: userId, created_at: now, updated_at: now })],
  ['runs the service', ({ userId }) => platformGrantsOf(server.services.store).addRole(userId, 'superadmin_support')],
])('tells only the owner of a contact that the account of somebody who %s has it', async (_, settle) => {
  const owner = await server.makePerson();
  settle(owner);
  const { auth } = await server.makePerson();
  // The one who asks gets no error and so does not learn that the address is taken.
  expect((await auth.updateUser({ email: owner.email })).error).toBeNull();
  // Newest first, so this is the message the request above caused. It carries no code, which
  // leaves nothing to pass on that would complete the change.
  const [message] = server.services.outbox.list();
  expect(message).toMatchObject({ to: owner.email, code: undefined });
  expect(message?.text).toContain('حساب آخر');
});

it('answers guesses at codes alike, whether or not another account has the contact', async () => {
  const owner = await server.makePerson();
  // The name makes this an account in use, so its contacts cannot simply move to the person
  // guessing.
  write('user_profiles', { user_id: owner.userId, last_name: 'الخطيب' });
  const takenPhone = '963944700031';
  server.services.accounts.setContact(owner.userId, { phone: takenPhone });
  /** Each code takes five guesses, and another one can be asked for. */
  const guess = async (contact: { email: string } | { phone: string }) => {
    // Someone new for every run, so that limits used up by one run do not colour the answers of
    // the next.
    const { auth } = await server.makePerson();
    const answers: unknown[] = [];
    for (let tries = 0; tries < 15; tries++) {
      // Asks at tries 0, 5 and 10, so a run records 3 answers to requests and 15 to guesses, 18 in
      // order. Comparing the whole lists would reveal a difference at any step.
      if (tries % 5 === 0) answers.push((await auth.updateUser(contact)).error?.code);
      const token = 'none';
      const { error } = await auth.verifyOtp(
        'email' in contact ? { type: 'email_change', ...contact, token } : { type: 'phone_change', ...contact, token },
      );
      answers.push(error?.code);
    }
    return answers;
  };
  const ofFreeEmail = await guess({ email: newEmail() });
  // Makes sure the run got as far as the rate limit, so the comparisons cover that answer as well.
  expect(ofFreeEmail).toContain('over_request_rate_limit');
  expect(await guess({ email: owner.email })).toEqual(ofFreeEmail);
  expect(await guess({ phone: takenPhone })).toEqual(await guess({ phone: '963944700032' }));
});

it('gives the contacts of an empty account to whoever proves them from within another one', async () => {
  const { auth, email, userId } = await server.makePerson();
  // Signs in by code with a new client, which creates an account if the contact has none. The id
  // tells whose contact it is now, and the client is kept to see later whether its session still
  // lives.
  const enter = async (contact: { email: string } | { phone: string }) => {
    const visitor = makeAuthClient(server.url);
    await visitor.signInWithOtp(contact);
    const [sentTo = ''] = Object.values(contact);
    const code = { token: server.readCode(sentTo) };
    const { data } = await visitor.verifyOtp(
      'email' in contact ? { type: 'email', ...contact, ...code } : { type: 'sms', ...contact, ...code },
    );
    return { visitor, userId: data.user?.id };
  };
  const phone = '963944700021';
  const newEmail = 'second@clinic.test';
  const byPhone = await enter({ phone });
  const byEmail = await enter({ email: newEmail });
  // Three separate accounts to start with; the last two have nothing but their contact.
  expect(new Set([userId, byPhone.userId, byEmail.userId]).size).toBe(3);

  await auth.updateUser({ phone });
  // To have asked for it changes nothing.
  expect((await enter({ phone })).userId).toBe(byPhone.userId);
  // The sign-in just above sent a later code to the same number, so readCode would return the
  // wrong one. The message is picked by its text instead, which speaks of adding this number.
  const token = server.services.outbox.list().find(({ to, text }) => to === phone && text.includes('إضافة هذا الرقم'));
  expect((await auth.verifyOtp({ type: 'phone_change', phone, token: token?.code ?? '' })).error).toBeNull();
  expect((await enter({ phone })).userId).toBe(userId);
  // The account that lost its number also loses its session, so the earlier visitor cannot carry
  // on in it.
  expect((await byPhone.visitor.refreshSession()).error).not.toBeNull();

  await auth.updateUser({ email: newEmail });
  // The account already has an address, so both the old and the new one have to agree.
  for (const address of [email, newEmail]) {
    await auth.verifyOtp({ type: 'email_change', email: address, token: server.readCode(address) });
  }
  expect((await enter({ email: newEmail })).userId).toBe(userId);
});

it('asks for the current password only if its user has chosen one', async () => {
  const auth = makeAuthClient(server.url);
  // An earlier test had this number and unlinked it at its end; were it still taken, signing up
  // would not start a new account.
  const phone = '+963944700002';
  await auth.signUp({ phone, password: 'nobody knows this' });
  await auth.verifyOtp({ type: 'sms', phone, token: server.readCode('963944700002') });
  const email = newEmail();
  await auth.updateUser({ email });
  // There is no old address to agree, so the code for the new one is enough.
  await auth.verifyOtp({ type: 'email_change', email, token: server.readCode(email) });
  const providers = async () => (await userOf({ auth }))?.identities?.map(({ provider }) => provider);
  // The password given at sign-up does not count as chosen: the address is confirmed, yet email is
  // not listed as a way in. Hence the next line may set a password without naming the current one.
  expect(await providers()).toEqual(['phone']);
  expect((await auth.updateUser({ password: 'first choice' })).error).toBeNull();
  expect(await providers()).toEqual(['email', 'phone']);
  expect((await auth.updateUser({ password: 'second choice' })).error?.code).toBe('current_password_required');
});

it('keeps what the application notes about a user, up to a limit', async () => {
  const person = await server.makePerson();
  const note = async (data: object) => (await person.auth.updateUser({ data })).error?.code;
  expect(await note({ terms_accepted_at: '2026-01-01', seen: true })).toBeUndefined();
  // Null removes a key, and keys not mentioned stay as they are.
  expect(await note({ seen: null })).toBeUndefined();
  // This letter takes two bytes in UTF-8, so 250 of them make 500 and are refused, while 300
  // one-byte letters pass on the next line. The limit goes by size, not by number of characters.
  expect(await note({ text: 'ا'.repeat(250) })).toBe('validation_failed');
  expect(await note({ one: 'x'.repeat(300) })).toBeUndefined();
  // Refused although the same length passed before: the limit holds for all notes together.
  // Removing the first one, below, is accepted.
  expect(await note({ two: 'x'.repeat(300) })).toBe('validation_failed');
  expect(await note({ one: null })).toBeUndefined();
  // Refused notes left nothing behind, and the removed keys are gone rather than null.
  expect((await userOf(person))?.user_metadata).toEqual({ terms_accepted_at: '2026-01-01' });
});

it('sets one password when two devices change it at once, and refuses the one that came second', async () => {
  const current_password = 'correct horse';
  const { email, auth } = await server.makePerson({ password: current_password });
  const signIn = (password: string) => makeAuthClient(server.url).signInWithPassword({ email, password });
  const other = makeAuthClient(server.url);
  // The second device signs in before the race, while the old password still holds.
  await other.signInWithPassword({ email, password: current_password });
  const change = async (device: GoTrueClient, password: string) => {
    const { error } = await device.updateUser({ password, current_password });
    return { password, code: error?.code };
  };
  // Both name the same current password, which is right when they start. If checking it and
  // storing the new one could interleave, both would succeed and one would silently overwrite the
  // other.
  const changes = await Promise.all([change(auth, 'first horse'), change(other, 'second horse')]);
  expect(changes.filter(({ code }) => code === undefined)).toHaveLength(1);
  // The answer has to match the outcome: the password reported as set signs in, the refused one
  // does not.
  for (const { password, code } of changes) expect((await signIn(password)).error === null).toBe(code === undefined);
});

it('lets people sign in at once while one account asks for hundreds of new passwords', async () => {
  const password = 'correct horse';
  const { email } = await server.makePerson({ password });
  const { auth } = await server.makePerson();
  const flood = Array.from({ length: 300 }, (_, index) => auth.updateUser({ password: `new password ${index}` }));
  // Waits for the first answer, so that the sign-in starts when the server is already busy with
  // the flood.
  await Promise.race(flood);
  const signIn = makeAuthClient(server.url).signInWithPassword({ email, password });
  // Whichever finishes first names itself. Were the sign-in queued behind all 300 changes, the
  // flood would win.
  const settled = await Promise.race([Promise.all(flood).then(() => 'the flood'), signIn.then(() => 'a sign-in')]);
  expect(settled).toBe('a sign-in');
  expect((await signIn).error).toBeNull();
  const refused = (await Promise.all(flood)).filter(({ error }) => error?.code === 'over_request_rate_limit');
  // 300 requests less 280 leaves 20 that were not turned away by the rate limit.
  expect(refused).toHaveLength(280);
});

it.each<[string, (owner: TestPerson) => Promise<GoTrueClient>]>([
  ['where they are signed in', async ({ auth }) => auth],
  [
    'by a code to their address',
    async ({ email }) => {
      const auth = makeAuthClient(server.url);
      await auth.resetPasswordForEmail(email);
      await auth.verifyOtp({ type: 'recovery', email, token: server.readCode(email) });
      return auth;
    },
  ],
])('lets owners shut thieves out %s, whatever these guess and change in the account', async (_, enter) => {
  const password = 'correct horse';
  const owner = await server.makePerson({ password });
  const { accounts } = server.services;
  const compare = vi.spyOn(accounts, 'hasPassword').mockImplementation(async (_account, typed) => typed === password);
  const sessions = await Promise.all(
    Array.from({ length: 12 }, () => accounts.startSession(accounts.requireAccount(owner.userId), 'password')),
  );
  // Plain requests, because these tokens belong to no client. A 204 has no body to parse and
  // becomes an empty object; without a body argument, stringify gives undefined and fetch sends
  // none, as GET requires.
  const send = async (token: string, method: string, path: string, body?: object) => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
    const answer = await fetch(`${server.url}/auth/v1${path}`, { method, headers, body: JSON.stringify(body) });
    return answer.status === 204 ? {} : answer.json();
  };

  const guess = { password: 'of a thief', current_password: 'guess' };
  // Twelve sessions with twelve guesses each, 144 at once. Those past a limit get another code
  // than current_password_invalid and drop out of the count below.
  const guesses = sessions.flatMap(({ access_token }) =>
    Array.from({ length: 12 }, () => send(access_token, 'PUT', '/user', guess)),
  );
  const judged = (await Promise.all(guesses)).filter(({ code }) => code === 'current_password_invalid');
  // Ten in each of the first sessions, of which one is the owner's, and five in all others together.
  expect(judged).toHaveLength(55);

  const [{ access_token: thief } = { access_token: '' }] = sessions;
  // Fetches a challenge and answers it with a simulated authenticator; the challenge_id ties the
  // two requests together. Returns the new passkey, or the error body when refused.
  const addPasskey = async () => {
    const { challenge_id } = await send(thief, 'POST', '/passkeys/registration/options', {});
    const credential = makeAuthenticator(server.url).create(challenge_id);
    return send(thief, 'POST', '/passkeys/registration/verify', { challenge_id, credential });
  };
  const { id: passkey } = await addPasskey();
  // Starts at 1 because one passkey exists already: 29 more make 30, and the next one is refused.
  for (let changes = 1; changes < 30; changes++) await addPasskey();
  expect((await addPasskey()).code).toBe('over_request_rate_limit');

  // Comes after the guesses and the passkeys on purpose: neither limit may keep the owner from
  // entering or from setting a password.
  const auth = await enter(owner);
  const { error } = await auth.updateUser({ password: 'new horse', current_password: password });
  expect(error).toBeNull();
  expect((await send(thief, 'GET', '/user')).code).toBe('session_revoked');
  const token = (await auth.getSession()).data.session?.access_token ?? '';
  // The owner can still remove the passkey added by the other session, although adding more was
  // refused.
  expect(await send(token, 'DELETE', `/passkeys/${passkey}`)).toEqual({});
  compare.mockRestore();
});

it('lets owners set a new password while a thief signs out everybody else again and again', async () => {
  const { email, userId } = await server.makePerson({ password: 'correct horse' });
  const { accounts } = server.services;
  const thief = await accounts.startSession(accounts.requireAccount(userId), 'password');
  const headers = { authorization: `Bearer ${thief.access_token}` };
  const signOthersOut = () => fetch(`${server.url}/auth/v1/logout?scope=others`, { method: 'POST', headers });
  const auth = makeAuthClient(server.url);
  // Signs the others out between asking for the code and entering it, the moment at which a
  // sign-out can void the code. Gives undefined if the code still worked.
  const enterCode = async () => {
    await auth.resetPasswordForEmail(email);
    await signOthersOut();
    return (await auth.verifyOtp({ type: 'recovery', email, token: server.readCode(email) })).error?.code;
  };
  // The first times, a thief may have asked for the code, and the owner be the one who signs others out.
  expect(await enterCode()).toBe('otp_expired');
  // Four more after the one inside enterCode make five. The sixth, within the next enterCode, no
  // longer voids the code.
  for (let times = 1; times < 5; times++) await signOthersOut();
  expect(await enterCode()).toBeUndefined();
  await signOthersOut();
  // The owner's session outlived the sign-out just before. Having come in by a recovery code, the
  // owner is not asked for the current password.
  expect((await auth.updateUser({ password: 'new horse' })).error).toBeNull();
  // The new password ended the other session, so its token is refused.
  expect((await signOthersOut()).status).toBe(403);
});

it('reports every change of the ways to sign in to the contacts from before', async () => {
  const { auth, email } = await server.makePerson();
  // Messages with a code are left out, since they are requests to confirm and not reports.
  const told = () => server.services.outbox.list().filter(({ to, code }) => to === email && !code).length;
  const [phone, other] = ['963944700011', '963944700012'];
  // The first round adds a number, the second replaces it, and each is reported once.
  for (const number of [phone, other]) {
    await auth.updateUser({ phone: `+${number}` });
    await auth.verifyOtp({ type: 'phone_change', phone: number, token: server.readCode(number) });
  }
  expect(told()).toBe(2);
  // The replaced number is told, too: whoever replaced it may also read the mails.
  expect(server.services.outbox.list().find(({ to }) => to === phone)).toMatchObject({ code: undefined });
  await auth.updateUser({ password: 'correct horse' });
  expect(told()).toBe(3);
  const [identity] = (await auth.getUser()).data.user?.identities?.filter(({ provider }) => provider === 'phone') ?? [];
  if (identity) await auth.unlinkIdentity(identity);
  // Four reports: number added, number replaced, password set, number removed.
  expect(told()).toBe(4);
});

it('lets new accounts write to few strangers, and the members of a new clinic sign in all at once', async () => {
  // A server of its own, because the counts below cover the whole outbox and messages of other
  // tests would spoil them.
  const fresh = await startTestServer();
  const { list } = fresh.services.outbox;
  let number = 963_944_900_000;
  const newPhone = () => `+${++number}`;
  // Enrolls a number never used before as a second factor and asks for a code to it, another way
  // than updateUser to make the server write to a stranger.
  const askAsFactor = async ({ auth }: Pick<TestPerson, 'auth'>) => {
    const { data } = await auth.mfa.enroll({ factorType: 'phone', phone: newPhone() });
    return auth.mfa.challenge({ factorId: data?.id ?? '' });
  };
  const members = await Promise.all(Array.from({ length: 40 }, () => fresh.makePerson()));
  for (const member of members) await showFactor(fresh, member);

  const accounts = await Promise.all(Array.from({ length: 15 }, () => fresh.makePerson()));
  await Promise.all(
    accounts.map(async (account) => {
      // 15 accounts, 15 rounds and two new numbers a round make 450 attempts, of which the outbox
      // shows at most 50.
      for (let tries = 0; tries < 15; tries++) {
        await askAsFactor(account);
        await account.auth.updateUser({ phone: newPhone() });
      }
    }),
  );
  expect(list()).toHaveLength(50);

  // All 40 members ask at the same moment, with factors they had before the flood. None is
  // refused, and the outbox grows from 50 to 90, so the limit on strangers does not hold them
  // back.
  const answers = await Promise.all(
    members.map(async ({ auth }) => {
      const [factor] = (await auth.mfa.listFactors()).data?.phone ?? [];
      return auth.mfa.challenge({ factorId: factor?.id ?? '' });
    }),
  );
  expect(answers.filter(({ error }) => error)).toEqual([]);
  expect(list()).toHaveLength(90);
  // The shared afterAll stops the other server, not this one.
  await fresh.stop();
});
