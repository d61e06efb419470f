/*
 * Runs the sign-in routes on a started test server and checks who gets codes, sessions and
 * passwords, and what the answers give away about accounts. Requests go out either through the
 * auth client or as raw posts from a chosen network address, and the codes are then read on the
 * server's side instead of from a real mailbox. The cases share one server, except for two that
 * start their own, so accounts, codes and spent limits outlive a case; fresh emails and numbers
 * keep the cases apart. Time is moved by shifting the date, and the hooks put the clock and the
 * spied methods back after each case.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import { CODE_PAGE_MS } from '@quorvelane/domain/codeTimes';
import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { decodeJwt } from 'jose';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { makeTurns } from '../../limits/makeTurns.ts';
import { makeVisitors } from '../../test/makeVisitors.ts';
import { makeAuthClient, startTestServer, type TestServer } from '../../test/startTestServer.ts';
import type { AccessClaims } from '../accessTokens.ts';
import { CAPTCHA_TEST_TOKEN } from '../captcha.ts';
import { oneTimeCodesOf } from '../oneTimeCodes.ts';
import { hashPassword } from '../passwords.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  post = makeVisitors(server);
});
afterAll(() => server.stop());
// Runs after failed cases too. Without it a shifted clock or a replaced password check would leak
// into the next case, since the server is shared.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Starts from the present date, which may be a shifted one, so several calls in a case add up.
 * Without fake timers only the date is replaced: it then stands still, while real timers and
 * `performance.now` go on. That is why `pass(0)` has a use: it stops the clock, so that the time
 * the requests take counts for nothing.
 */
const pass = (ms: number) => vi.setSystemTime(Date.now() + ms);

const anybody = () => makeAuthClient(server.url);
const newEmail = () => `${randomUUID()}@clinic.test`;
/**
 * Counted up before use, so the first number is 963944000001 and none comes twice in a run. It has
 * no plus sign, which is the form that accounts and the outbox are searched by below.
 */
let lastNumber = 963_944_000_000;
const newPhone = () => String(++lastNumber);

const askFor = async (email: string) => {
  expect((await anybody().signInWithOtp({ email })).error).toBeNull();
  return server.readCode(email);
};
/**
 * Gives one value for both outcomes: the error's code if the code is refused, else the user's id.
 * A case can thus compare it with an account's id or with 'otp_expired'. Each call has a client of
 * its own, so no session is carried from one entry to the next.
 */
const enter = async (email: string, token: string, type: 'email' | 'recovery' = 'email') => {
  const { data, error } = await anybody().verifyOtp({ type, email, token });
  return error?.code ?? data.user?.id;
};
let post: ReturnType<typeof makeVisitors>;
/**
 * Reads `post` when called, not when defined, as `post` is only set once the server has started.
 */
const statusFrom = async (...request: Parameters<typeof post>) => (await post(...request)).status;
/**
 * Sure to differ from the real code: '111111' becomes '222222', and whatever else becomes
 * '111111'.
 */
const wrong = (code: string) => (code === '111111' ? '222222' : '111111');

describe('a one-time code', () => {
  it('opens one account for one number, however it is written', async () => {
    const phone = newPhone();
    // For 963944000001 these are '+963944000001', '00963 944 000 001 ' with a blank at its end,
    // and the same digits in Arabic script. The first entry opens the account, and the other two
    // must find it.
    const typed = [
      `+${phone}`,
      `00${phone.replace(/(\d{3})/g, '$1 ')}`,
      phone.replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[+digit] ?? ''),
    ];
    const users = [];
    for (const number of typed) {
      await anybody().signInWithOtp({ phone: number });
      const { data } = await anybody().verifyOtp({ type: 'sms', phone: number, token: server.readCode(phone) });
      users.push(data.user?.id);
    }
    expect(new Set(users).size).toBe(1);
    expect(server.services.accounts.findAccount({ phone })?.id).toBe(users[0]);
  });

  it('is accepted with blanks and Arabic digits', async () => {
    const email = newEmail();
    const arabic = (await askFor(email)).replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[+digit] ?? '');
    // The account is looked up after the code was entered, as only the entry makes it. With the
    // code 123456 the typed text would be '١٢٣ ٤٥٦'.
    expect(await enter(email, `${arabic.slice(0, 3)} ${arabic.slice(3)}`)).toBe(
      server.services.accounts.findAccount({ email })?.id,
    );
  });

  // Each row ruins a good code in its own way, and what that step returns is ignored. The check
  // afterwards is the same for all four: the answer doesn't tell which of them happened.
  it.each<[string, (email: string, code: string) => unknown]>([
    ['used', (email, code) => enter(email, code)],
    ['expired', () => pass(15 * MINUTE_MS)],
    ['replaced', (email) => askFor(email)],
    ['guessed at', (email, code) => Promise.all([1, 2, 3, 4, 5].map(() => enter(email, wrong(code))))],
  ])('is refused once it was %s', async (_case, spoil) => {
    const email = newEmail();
    const code = await askFor(email);
    await spoil(email, code);
    expect(await enter(email, code)).toBe('otp_expired');
  });

  it('is kept only as a hash', async () => {
    const email = newEmail();
    const code = await askFor(email);
    const rows = server.services.store.sqlite.prepare('select * from one_time_codes where contact = ?').all(email);
    // Checked first, because an empty list would not contain the code either and the next check
    // would prove nothing.
    expect(rows).toHaveLength(1);
    expect(JSON.stringify(rows)).not.toContain(code);
  });

  it('is sent to one address only so many times', async () => {
    const email = newEmail();
    for (let sent = 0; sent < 6; sent++) await askFor(email);
    expect((await anybody().signInWithOtp({ email })).error?.status).toBe(429);
    expect(await statusFrom('192.0.2.1', '/otp', { email })).toBe(200);
    // Six messages went to the client's requests, one to the request above, and three follow here:
    // ten in all, the number that the outbox must still show after the next address has asked.
    for (let sent = 7; sent < 10; sent++) await statusFrom('192.0.2.1', '/otp', { email });
    const code = server.readCode(email);
    // The last one that came is good for whoever asks next.
    expect(await statusFrom('192.0.2.2', '/otp', { email })).toBe(200);
    // The request from the second address was answered with 200 but added no message. The route
    // sends only when `issueOrShare` hands it something to send, so the code read before must
    // still open the account.
    expect(server.services.outbox.list().filter(({ to }) => to === email)).toHaveLength(10);
    expect(await enter(email, code)).toBe(server.services.accounts.findAccount({ email })?.id);
    expect(await statusFrom('192.0.2.2', '/otp', { email })).toBe(429);
    pass(6 * MINUTE_MS);
    expect(await statusFrom('192.0.2.2', '/otp', { email })).toBe(200);
    // Six minutes made room for another message, this time with a new code. After a further hour
    // the client that was refused at its seventh request is served again, which `askFor` checks by
    // itself.
    expect(server.readCode(email)).not.toBe(code);
    pass(60 * MINUTE_MS);
    await askFor(email);
  });

  it('is counted as guessed only where one is awaited: made-up addresses must not fill the memory', async () => {
    const guess = { type: 'email', email: newEmail(), token: '000000' };
    // Twelve guesses are two more than one address may make at a contact. They still all get 403,
    // since nobody asked for a code here: `isAwaited` is false, the list of counts stays empty and
    // `takeEach` has nothing to charge.
    const answers = await Promise.all(Array.from({ length: 12 }, () => statusFrom('192.0.2.3', '/verify', guess)));
    expect(new Set(answers)).toEqual(new Set([403]));
  });

  it('still lets its owner in while somebody elsewhere spoils it again and again', async () => {
    const email = newEmail();
    const spoil = async (code: string) => {
      const guess = { type: 'email', email, token: wrong(code) };
      for (let tries = 0; tries < 5; tries++) await statusFrom('192.0.2.1', '/verify', guess);
    };
    // Three codes with five wrong tries each make 15, but one address has room for ten wrong codes
    // at a contact. The last code therefore can't be used up from there, and the owner gets in
    // with it.
    for (let codes = 0; codes < 3; codes++) await spoil(await askFor(email));
    expect(await enter(email, server.readCode(email))).toBe(server.services.accounts.findAccount({ email })?.id);
  });
});

describe('strangers with many addresses', () => {
  const everywhere = Array.from({ length: 20 }, (_, index) => `192.0.2.${index + 1}`);
  // Lies outside the twenty addresses above, so whatever HOME is refused comes from what others
  // did to the contact and not from tries of its own.
  const HOME = '198.51.100.1';

  it('keep nobody out of an account on a device that opened it before', async () => {
    const password = 'correct horse';
    const { email, userId } = await server.makePerson({ password });
    // Without a cookie the request is one from a new device. The first success returns the cookie
    // that marks the device as known to the account, and later calls choose whether to show it.
    const signIn = (cookie?: string) => post(HOME, '/token?grant_type=password', { email, password }, { cookie });
    const { cookie: device } = await signIn();

    const guess = { email, password: 'guess' };
    for (const address of everywhere) {
      for (let tries = 0; tries < 6; tries++) await statusFrom(address, '/otp', { email });
      await Promise.all(Array.from({ length: 15 }, () => statusFrom(address, '/token?grant_type=password', guess)));
    }
    // The password is right and HOME has made no wrong guess, yet without the cookie it is treated
    // like the strangers who have used up the tries. The same request with the cookie succeeds
    // below.
    expect((await signIn()).status).toBe(429);
    // On a new one, the last code that strangers have had sent there opens it.
    expect(await statusFrom(HOME, '/otp', { email })).toBe(200);
    expect(await enter(email, server.readCode(email))).toBe(userId);
    expect((await signIn(device)).status).toBe(200);

    expect(await statusFrom(HOME, '/otp', { email }, { cookie: device })).toBe(200);
    const code = server.readCode(email);
    // Twenty wrong tries, one from each address, at the code that the known device asked for. On
    // that device the route names the account's owner as the guesser, so the strangers' tries must
    // not end the code for it.
    for (const address of everywhere)
      await statusFrom(address, '/verify', { type: 'email', email, token: wrong(code) });
    const entered = await post(HOME, '/verify', { type: 'email', email, token: code }, { cookie: device });
    expect(entered.body).toMatchObject({ user: { id: userId } });
  });

  // Both ways to begin return the same shape, so that one case can run either. `contact` is what
  // the request carries, and `sentTo` is the form that the code is read by: for a number, the
  // digits without the plus sign.
  const forgotten = async () => {
    const { email } = await server.makePerson({ password: 'forgotten' });
    return { path: '/recover', contact: { email }, type: 'recovery', sentTo: email };
  };
  const byNumber = async () => {
    const phone = newPhone();
    return { path: '/otp', contact: { phone: `+${phone}` }, type: 'sms', sentTo: phone };
  };
  it.each([
    ['to sign in by number', byNumber],
    ['for a forgotten password', forgotten],
  ])('end no code %s, and guess no more often for being many', async (_, begin) => {
    const { path, contact, type, sentTo } = await begin();
    const enterFrom = (address: string, token: string) => statusFrom(address, '/verify', { type, ...contact, token });
    // Twelve tries at once from each address, two more than the ten that one address has for a
    // contact. Statuses are returned in one flat list, so that they can be counted across all
    // addresses.
    const guessFrom = (addresses: string[], code: string) =>
      Promise.all(addresses.flatMap((address) => Array.from({ length: 12 }, () => enterFrom(address, wrong(code)))));

    // Three who also have codes sent leave room for slips: the last code that came is good for whoever asked before.
    const three = everywhere.slice(0, 3);
    for (const address of [HOME, ...three]) expect(await statusFrom(address, path, contact)).toBe(200);
    await guessFrom(three, server.readCode(sentTo));
    // A slip by someone who asked for a code must be answered as a wrong code, 403, and not as one
    // try too many, 429. The right code has to work right after it.
    expect(await enterFrom(HOME, wrong(server.readCode(sentTo)))).toBe(403);
    expect(await enterFrom(HOME, server.readCode(sentTo))).toBe(200);

    expect(await statusFrom(HOME, path, contact)).toBe(200);
    const code = server.readCode(sentTo);
    const guesses = await guessFrom(everywhere, code);
    // Twenty addresses with ten tries each could otherwise have up to 200 guesses looked at. The
    // common count of 40 for the contact stops them sooner, and the three addresses have drawn on
    // it before.
    expect(guesses.filter((status) => status === 403).length).toBeLessThan(40);
    // HOME has asked again and not yet tried this code. `isUntried` therefore leaves the common
    // count out of its first try, which succeeds although the others have used that count up.
    expect(await enterFrom(HOME, code)).toBe(200);
  });

  it('leave a known device the way back in by a code, however many devices a thief has made known', async () => {
    const password = 'correct horse';
    const { email, userId } = await server.makePerson({ password });
    const signIn = (address: string) => post(address, '/token?grant_type=password', { email, password });
    const { cookie: device } = await signIn(HOME);
    // Whoever knows the password gets a cookie for a known device at each address. Six such
    // devices with six requests each come to 36, and none of them may use up the room of the
    // device at HOME.
    for (const address of everywhere.slice(0, 6)) {
      const { cookie } = await signIn(address);
      for (let tries = 0; tries < 6; tries++) await statusFrom(address, '/recover', { email }, { cookie });
    }
    expect(await statusFrom(HOME, '/recover', { email }, { cookie: device })).toBe(200);
    expect(await enter(email, server.readCode(email), 'recovery')).toBe(userId);
  });

  it('have no more tries on their old devices once there is a new password', async () => {
    const { email, auth } = await server.makePerson({ password: 'correct horse' });
    const signIn = (password: string, cookie?: string) =>
      post('192.0.2.66', '/token?grant_type=password', { email, password }, { cookie });
    const { cookie, body } = await signIn('correct horse');
    expect(cookie).toContain('known_');
    // The device's session ends first, so that only its cookie is left when the password changes.
    // The session's id is read from the access token; `decodeJwt` does not check the signature.
    server.services.accounts.endSession(decodeJwt<AccessClaims>(body.access_token ?? '').session_id);
    await auth.updateUser({ password: 'new horse', current_password: 'correct horse' });
    await Promise.all(Array.from({ length: 10 }, () => signIn('guess')));
    // The ten guesses before this came without the cookie. If the old cookie still gave tries of
    // its own, this guess would be judged as a wrong password and get 400.
    expect((await signIn('guess', cookie)).status).toBe(429);
  });

  it('leave a number’s owner the codes to sign in, however often they add it to accounts of theirs', async () => {
    const phone = newPhone();
    for (let accounts = 0; accounts < 12; accounts++) {
      const { auth } = await server.makePerson();
      // Twelve accounts with ten tries each make 120 requests to add the same number. Their
      // results are ignored, as most may be refused; what counts is that the owner can still ask
      // for a code, and that fewer than 20 messages went to the phone.
      for (let tries = 0; tries < 10; tries++) await auth.updateUser({ phone: `+${phone}` });
    }
    expect((await anybody().signInWithOtp({ phone: `+${phone}` })).error).toBeNull();
    // Nobody's phone rings all night, either.
    expect(server.services.outbox.list().filter(({ to }) => to === phone).length).toBeLessThan(20);
  });
});

it('sends people their codes while a neighbour asks for 15 a second, and comes back as told', async () => {
  // Each second makes room for one more.
  pass(0);
  const NETWORK = '203.0.113.1';
  // Returns the code in the answer's body, which is undefined after a normal success. The status
  // would not do here, since 'codes_run_short' is also answered with 200.
  const ask = async (email: string) => (await post(NETWORK, '/otp', { email })).body.code;
  const flood = Array.from({ length: 150 }, newEmail);
  const refused = (await Promise.all(flood.map(ask))).filter((code) => code === 'codes_run_short');
  expect(refused.length).toBeGreaterThan(40);

  const colleagues = await Promise.all(Array.from({ length: 40 }, () => server.makePerson()));
  const invited = newEmail();
  const { rows, store, outbox } = server.services;
  const expires_at = new Date(Date.now() + DAY_MS).toISOString();
  // An invitation makes the server know an address that has no account. It is written straight
  // into the table, because only the lookup by `isInvited` matters here, not how people are
  // invited.
  store.transaction(() =>
    rows.write('user_organization_invites', { id: 'crowd', status: 'pending', invited_email: invited, expires_at }),
  );
  const known = [...colleagues.map(({ email }) => email), invited];
  // The same answer as for those whom nobody knows.
  expect(new Set(await Promise.all(known.map(ask)))).toEqual(new Set(['codes_run_short']));
  // Older applications show the field for the code only after a success.
  for (const path of ['/otp', '/recover', '/signup']) {
    // One body serves all three paths: only the sign-up route reads the password. The status must
    // be 200 even though the answer's code says that codes run short.
    expect(await statusFrom(NETWORK, path, { email: newEmail(), password: 'correct horse' })).toBe(200);
  }
  // Those codes are sent after the answer, from a `setImmediate`, so the outbox fills a little
  // later. The list of known addresses without a message must shrink to nothing.
  await vi.waitFor(() => expect(known.filter((email) => !outbox.list().some(({ to }) => to === email))).toEqual([]));
  for (const email of known) expect(await enter(email, server.readCode(email))).toBeTruthy();

  // Nor do the answers to guesses tell.
  const guesses = async (email: string) => {
    const answers = [];
    for (let code = 0; code < 5; code++) {
      await ask(email);
      // Leaves time for the work that goes on after the answer. The wait is a real one, as only
      // the date is replaced.
      await setTimeout(20);
      for (let tries = 0; tries < 3; tries++) {
        answers.push(await statusFrom(NETWORK, '/verify', { type: 'email', email, token: '000000' }));
      }
    }
    return answers;
  };
  expect(await guesses(colleagues[0]?.email ?? '')).toEqual(await guesses(newEmail()));

  const newcomer = newEmail();
  let tries = 0;
  for (let isIn = false; !isIn; tries++) {
    pass(1000);
    // Each round lets one second pass and one neighbour fewer ask before the newcomer: 15 in the
    // first round, 14 in the second, none in the sixteenth. By then the newcomer is first in line
    // for the room that the second made, so `tries` ends at 16 at the latest.
    const before = 15 - tries;
    for (const email of flood.slice(0, before)) await ask(email);
    isIn = (await ask(newcomer)) === undefined;
  }
  expect(tries).toBeLessThanOrEqual(16);
  expect(await enter(newcomer, server.readCode(newcomer))).toBeTruthy();
});

it('ends in silence when somebody in a crowd still waits for a code', async () => {
  // A server of its own, as this case stops it while work is still under way.
  const ending = await startTestServer();
  const ask = makeVisitors(ending);
  const NETWORK = '203.0.113.3';
  const { rows, store } = ending.services;
  const invited = newEmail();
  const expires_at = new Date(Date.now() + DAY_MS).toISOString();
  store.transaction(() =>
    rows.write('user_organization_invites', { id: 'crowd', status: 'pending', invited_email: invited, expires_at }),
  );
  await Promise.all(Array.from({ length: 110 }, () => ask(NETWORK, '/otp', { email: newEmail() })));
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  // Its password takes a while to compute.
  const { body } = await ask(NETWORK, '/signup', { email: invited, password: 'correct horse' });
  expect(body.code).toBe('codes_run_short');
  await ending.stop();
  // The hash begun for the invited address outlasts the request. Computing another one and waiting
  // a little lets it end after the store was closed, and only then could a complaint appear. The
  // route keeps quiet about failures once the database is no longer open.
  await hashPassword('another horse');
  await setTimeout(20);
  expect(complain).not.toHaveBeenCalled();
});

it('lets 40 colleagues sign in at their first try while a neighbour tries passwords of hundreds', async () => {
  pass(0);
  const colleagues = await Promise.all(Array.from({ length: 40 }, () => server.makePerson()));
  const { accounts, store } = server.services;
  // Gives a stored hash to the accounts that have none. Its value doesn't matter, because the
  // comparison is replaced in the next step.
  store.sqlite.prepare("update accounts set password_hash = 'some' where password_hash is null").run();
  const compare = vi.spyOn(accounts, 'hasPassword').mockImplementation(async (_account, typed) => typed === 'right');
  // Reduces the waiting time to whether it was above 4.9 seconds, since exact times differ from
  // one request to the next. It is measured with `performance.now`, which runs on while the date
  // stands still.
  const signIn = async (email: string, password: string) => {
    const start = performance.now();
    const { status } = await post('203.0.113.2', '/token?grant_type=password', { email, password });
    return { status, hasWaited: performance.now() - start > 4900 };
  };
  await Promise.all(Array.from({ length: 30 }, () => signIn(newEmail(), 'guess')));
  const flood = Promise.all(Array.from({ length: 300 }, () => signIn(newEmail(), 'guess')));
  // Started but not awaited, so that it runs beside the flood. It is a wrong password for an
  // existing account, and its status and wait must equal those of the guesses at addresses without
  // one. Within this case the name hides the helper for wrong codes.
  const wrong = signIn(colleagues[0]?.email ?? '', 'wrong');
  const known = await Promise.all(colleagues.map(({ email }) => signIn(email, 'right')));
  expect(new Set(known.map(({ status }) => status))).toEqual(new Set([200]));
  // Neither the answer nor its time tells who has an account.
  expect(new Set((await flood).map((answer) => JSON.stringify(answer)))).toEqual(
    new Set([JSON.stringify(await wrong)]),
  );
  // There were 371 requests: 30 guesses to begin with, 300 in the flood, one wrong password and 40
  // right ones. Fewer than 100 may reach the comparison, so the others are turned away before the
  // costly step.
  expect(compare.mock.calls.length).toBeLessThan(100);
});

it('lets people in before all who guess on many networks, and colleagues of those at work', async () => {
  const people = await Promise.all(Array.from({ length: 5 }, () => server.makePerson()));
  // Somebody works there whose account is no new one.
  const colleague = await server.makePerson();
  server.services.store.sqlite
    .prepare("update accounts set created_at = '2020-01-01T00:00:00Z' where id = ?")
    .run(colleague.userId);
  // A request with the colleague's session shows the server that somebody with an older account is
  // at work on this machine's network. All but the first of the five people sign in from there.
  await colleague.auth.getUser();

  const takeTurn = makeTurns('passwords', 1, 100);
  let compared = 0;
  vi.spyOn(server.services.accounts, 'hasPassword').mockImplementation((_account, typed, waiting = { key: '' }) =>
    takeTurn(async () => {
      await setTimeout(10);
      compared++;
      return typed === 'right';
    }, waiting),
  );
  const signIn = (network: string, email: string, password: string) =>
    post(network, '/token?grant_type=password', { email, password });
  // 216 guesses, eight from each of 27 networks. Awaiting the first makes sure that comparisons
  // are under way before the first person comes.
  const guesses = Array.from({ length: 27 * 8 }, (_, guess) => signIn(`203.0.113.${guess % 27}`, newEmail(), 'guess'));
  await guesses[0];
  for (const [index, { email }] of people.entries()) {
    const before = compared;
    expect((await signIn(index ? '127.0.0.1' : '198.51.100.7', email, 'right')).status).toBe(200);
    // Counts the comparisons made while this person waited, their own included. At most eight may
    // happen, although far more guesses were there before.
    expect(compared - before).toBeLessThan(9);
  }
  // Shows that guesses were still waiting when the last person got in. Otherwise the people might
  // simply have come after the queue had run empty.
  expect(compared).toBeLessThan(guesses.length);
  await Promise.all(guesses);
});

it('tells nobody whether an address has an account', async () => {
  const known = (await server.makePerson({ password: 'correct horse' })).email;
  const answersFor = async (email: string) => {
    const auth = anybody();
    const signUp = await auth.signUp({ email, password: 'other horse' });
    const { id: _, created_at: __, confirmation_sent_at: ___, updated_at: ____, ...user } = signUp.data.user ?? {};
    // The sign-up's id and times differ at each call and were taken out above, and the address
    // itself is replaced at the end. What is left must be the same text, letter for letter, for a
    // known and an unknown address.
    return JSON.stringify([
      { ...user, ...signUp.error },
      await auth.signInWithOtp({ email }),
      await auth.signInWithOtp({ email, options: { shouldCreateUser: false } }),
      await auth.resetPasswordForEmail(email),
      await auth.verifyOtp({ type: 'recovery', email, token: 'none' }),
      await auth.signInWithPassword({ email, password: 'wrong horse' }),
    ]).replaceAll(email, 'ADDRESS');
  };
  expect(await answersFor(known)).toBe(await answersFor(newEmail()));
});

it('leads a second sign-up into the existing account, which keeps its password', async () => {
  const { email, userId } = await server.makePerson({ password: 'correct horse' });
  await anybody().signUp({ email, password: 'other horse' });
  expect(await enter(email, server.readCode(email))).toBe(userId);
  const signIn = async (password: string) => (await anybody().signInWithPassword({ email, password })).error?.code;
  expect(await signIn('other horse')).toBe('invalid_credentials');
  expect(await signIn('correct horse')).toBeUndefined();
});

it('gives nobody a password that a stranger chose', async () => {
  const email = newEmail();
  const signUp = () =>
    fetch(`${server.url}/auth/v1/signup`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'user-agent': 'elsewhere' },
      body: JSON.stringify({ email, password: 'of a stranger' }),
    });
  await askFor(email);
  await signUp();
  await signUp();
  await enter(email, server.readCode(email));
  const { error } = await anybody().signInWithPassword({ email, password: 'of a stranger' });
  expect(error?.code).toBe('invalid_credentials');
});

describe('somebody behind the same address who signs up with hers', () => {
  const NETWORK = '198.51.100.2';
  // Makes a request that only lacks the email, so the table below can list requests in the order
  // in which they happen. They share one network, so the address can't tell his from hers.
  const ask = (path: string, body: object) => (email: string) => statusFrom(NETWORK, path, { email, ...body });
  const HIS = ask('/signup', { password: 'of a neighbour' });
  const HERS = ask('/signup', { password: 'correct horse' });
  const CODE = ask('/otp', {});
  const CODE_TO_SIGN_IN = ask('/otp', { create_user: false });
  const ENTER_CODE = (email: string) => enter(email, server.readCode(email));
  // Issues a code directly in the store with the marks that the route uses for unknown contacts
  // when codes run short: nothing is sent, but it is remembered that somebody on this network
  // asked.
  const IN_A_CROWD = (contact: string) =>
    oneTimeCodesOf(server.services.store).issue({
      purpose: 'sign_in',
      contact,
      asker: { network: NETWORK, isInCrowd: true },
      isUnsent: true,
    });

  // Issues a code with his sign-up and drops it at once as an outage, which is what the route does
  // when a message can't be sent.
  const NOT_SENT = (contact: string) => {
    const signUp = { passwordHash: 'of a neighbour', address: NETWORK, browser: '' };
    const codes = oneTimeCodesOf(server.services.store);
    codes.issue({ purpose: 'sign_in', contact, asker: { network: NETWORK }, signUp }).forget({ isOutage: true });
  };

  it.each([
    ['after she asked for a code', [CODE, HIS]],
    ['after she signed up', [HERS, HIS]],
    ['before she signed up', [HIS, HERS]],
    ['before and after', [HIS, CODE, HIS, HIS]],
    ['before she asked for a code to sign in', [HIS, CODE_TO_SIGN_IN]],
    ['after she asked while codes ran short', [IN_A_CROWD, HIS]],
    ['before she asked while codes ran short', [HIS, IN_A_CROWD]],
    ['after she tried to sign in without an account', [CODE_TO_SIGN_IN, ENTER_CODE, HIS]],
    ['after her code was over', [CODE, () => pass(16 * MINUTE_MS), HIS]],
    ['after her code, and again since his first could not be sent', [CODE, NOT_SENT, HIS]],
    ['as long as her page takes codes, though his first was not sent', [CODE, NOT_SENT, () => pass(CODE_PAGE_MS), HIS]],
  ])('%s leaves no password of his in her account', async (_when, requests) => {
    const email = newEmail();
    // One after the other, because the order is what each row tests. In the row with 16 minutes
    // her code has been over for one minute, and his password must still not be taken.
    for (const request of requests) await request(email);
    const userId = await enter(email, server.readCode(email));
    // If the last code were refused, `userId` would hold the error's code and this would fail, so
    // the case also proves that she gets in.
    expect(server.services.accounts.findAccount({ email })).toMatchObject({ id: userId, password_hash: null });
  });

  it.each([
    ['is not reported as a change when her page sets it', 0, 0],
    ['is reported when it is set later: others may be at her device', 2 * MINUTE_MS, 1],
  ])('leaves her a first password that %s', async (_what, later, reports) => {
    const email = newEmail();
    for (const request of [HERS, HIS]) await request(email);
    const auth = anybody();
    await auth.verifyOtp({ type: 'email', email, token: server.readCode(email) });
    pass(later);
    expect((await auth.updateUser({ password: 'correct horse' })).error).toBeNull();
    // Messages that carry a code are left out; what remains for her address is the report of a
    // changed password.
    const told = server.services.outbox.list().filter(({ to, code }) => to === email && !code);
    expect(told).toHaveLength(reports);
  });

  it('is told from herself, who signs up again since no code came', async () => {
    const email = newEmail();
    // Two at once and one later, all with the same password: it must survive, while a sign-up of
    // his after hers leaves the account without one.
    await Promise.all([HERS(email), HERS(email)]);
    await HERS(email);
    await enter(email, server.readCode(email));
    expect((await anybody().signInWithPassword({ email, password: 'correct horse' })).error).toBeNull();
  });
});

it('does not tell by its limits that an address and a number belong to one account', async () => {
  const { email, userId } = await server.makePerson({ password: 'correct horse' });
  const phone = newPhone();
  server.services.accounts.setContact(userId, { phone });
  const guess = async (contact: { email: string } | { phone: string }) =>
    (await anybody().signInWithPassword({ ...contact, password: 'wrong horse' })).error?.status;
  const guesses = await Promise.all(Array.from({ length: 11 }, () => guess({ email })));
  expect(guesses).toContain(429);
  // Both contacts belong to one account. A count kept by account would give 429 here after the
  // guesses by email; 400 is the plain answer to a wrong password.
  expect(await guess({ phone })).toBe(400);
});

it('makes no account for who only wants to sign in, which keeps nobody from opening theirs', async () => {
  const email = newEmail();
  await anybody().signInWithOtp({ email, options: { shouldCreateUser: false } });
  // The code is right but was asked for without leave to make an account, so `openAccount` finds
  // none and makes none. The refusal is thrown inside the transaction, which undoes the use of the
  // code.
  expect(await enter(email, server.readCode(email))).toBe('otp_expired');
  await askFor(email);
  // A stranger's request that makes no account must not take this away from the request before it:
  // the next entry still has to open one.
  expect(await statusFrom('192.0.2.1', '/otp', { email, create_user: false })).toBe(200);
  await enter(email, server.readCode(email));
  expect(server.services.accounts.findAccount({ email })).toBeDefined();
});

it('lets people set a new password without the forgotten one', async () => {
  const { email } = await server.makePerson({ password: 'forgotten' });
  const auth = anybody();
  await auth.resetPasswordForEmail(email, { redirectTo: `${server.url}/auth/reset-password?email=${email}` });
  const code = server.readCode(email);
  // The code was issued for a recovery, and type 'email' asks for one to sign in. The mismatch
  // must not use it up, as it is entered with the right type next.
  expect(await enter(email, code)).toBe('otp_expired');
  await auth.verifyOtp({ type: 'recovery', email, token: code });
  expect((await auth.updateUser({ password: 'forgotten' })).error?.code).toBe('same_password');
  expect((await auth.updateUser({ password: 'remembered' })).error).toBeNull();
  expect((await anybody().signInWithPassword({ email, password: 'remembered' })).error).toBeNull();
  pass(15 * MINUTE_MS);
  expect((await auth.updateUser({ password: 'another' })).error?.code).toBe('current_password_required');
});

it('sends nobody a text or a link that a stranger has written', async () => {
  const { email } = await server.makePerson();
  const page = `${server.url}/auth/reset-password`;
  const redirectTo = `${page}?x= \n\nحسابك في خطر:\nhttps://evil.example/ #access_token=stranger`;
  await anybody().resetPasswordForEmail(email, { redirectTo });
  const { text = '' } = server.services.outbox.list().find(({ to }) => to === email) ?? {};
  // Exactly one link may be in the message: it begins with the wanted page and has no fragment.
  // The line breaks, the second address and the made-up token of `redirectTo` must not show up as
  // such.
  expect(text.match(/https?:\S+/g)).toEqual([expect.stringMatching(new RegExp(`^${page}[^#]*$`))]);
  expect(text).not.toContain('حسابك في خطر');
});

describe('the link in a message', () => {
  const linkFor = async (email: string, emailRedirectTo?: string) => {
    await anybody().signInWithOtp({ email, options: { emailRedirectTo } });
    const text = server.services.outbox.list().find(({ to }) => to === email)?.text ?? '';
    return /http\S+/.exec(text)?.[0] ?? '';
  };
  // Doesn't follow the redirect, so that the address with its fragment can be read from the
  // header; the target itself is never requested.
  const follow = async (link: string) =>
    new URL((await fetch(link, { redirect: 'manual' })).headers.get('location') ?? '');

  it('signs in once, with the tokens where no server sees them', async () => {
    const link = await linkFor(newEmail(), 'quorvelane://auth/callback');
    const address = await follow(link);
    expect(address.search).toBe('');
    // The tokens stand in the fragment, which browsers don't send to servers; the query was found
    // empty before. A second visit to the same link gets the error in the same place.
    const tokens = Object.fromEntries(new URLSearchParams(address.hash.slice(1))) as Record<string, string>;
    const { data } = await anybody().setSession({
      access_token: tokens.access_token ?? '',
      refresh_token: tokens.refresh_token ?? '',
    });
    expect(data.session).not.toBeNull();
    expect((await follow(link)).hash).toContain('error_code=otp_expired');
  });

  it('leaves the code to the reader when a mail filter has followed it', async () => {
    const email = newEmail();
    // Opening the link signs its visitor in but must leave the code in the same message valid.
    await follow(await linkFor(email));
    const { error } = await anybody().verifyOtp({ type: 'email', email, token: server.readCode(email) });
    expect(error).toBeNull();
  });

  it('also works by its token alone', async () => {
    const token_hash = new URL(await linkFor(newEmail())).searchParams.get('token') ?? '';
    const { data } = await anybody().verifyOtp({ type: 'magiclink', token_hash });
    expect(data.session).not.toBeNull();
  });

  it.each([
    ['https://evil.example/', undefined],
    ['http://93.184.216.34/', undefined],
    ['http://localhost.evil.example/', undefined],
    ['quorvelane://evil/callback', undefined],
    ['javascript:alert(1)', undefined],
    ['http://localhost:8081/settings', 'http://localhost:8081/settings'],
  ])('carries no session to %s unless it is the application’s', async (wanted, expected) => {
    // Leaves out the fragment, which holds the tokens. A row without an expected address must end
    // at the server's own root, and only the local application's page is kept as it was asked for.
    const { origin, pathname } = await follow(await linkFor(newEmail(), wanted));
    expect(`${origin}${pathname}`).toBe(expected ?? `${server.url}/`);
  });
});

it('lets in who confirmed the address, and nobody who is banned', async () => {
  const { accounts, rows, store } = server.services;
  const email = newEmail();
  const password = 'correct horse';
  const { id } = await accounts.createAccount({ email, password, confirmed: false });
  const auth = anybody();
  const signIn = async () => (await auth.signInWithPassword({ email, password })).error?.code;
  expect(await signIn()).toBe('email_not_confirmed');
  // Entering the code proves the address and marks it as confirmed, and the password set before
  // keeps working.
  await enter(email, await askFor(email));
  expect(await signIn()).toBeUndefined();

  const ban = randomUUID();
  store.transaction(() => rows.write('user_bans', { id: ban, user_id: id }));
  accounts.endSessions(id);
  expect(await signIn()).toBe('user_banned');
  expect(await enter(email, await askFor(email))).toBe('user_banned');
  // Password first, ban second: whoever doesn't know the password gets the usual answer and
  // doesn't learn of the ban.
  expect((await anybody().signInWithPassword({ email, password: 'wrong' })).error?.code).toBe('invalid_credentials');
});

it('asks for the captcha where it is switched on', async () => {
  const guarded = await startTestServer({ captcha: true });
  const email = newEmail();
  const auth = makeAuthClient(guarded.url);
  const ask = async (captchaToken?: string) =>
    (await auth.signInWithOtp({ email, options: { captchaToken } })).error?.code;
  expect(await ask()).toBe('captcha_failed');
  expect(await ask('made up')).toBe('captcha_failed');
  expect(await ask(CAPTCHA_TEST_TOKEN)).toBeUndefined();
  await auth.verifyOtp({ type: 'email', email, token: guarded.readCode(email) });
  // Renewing a session carries no captcha token and must work all the same, or people would be
  // signed out where the captcha is on.
  expect((await auth.refreshSession()).error).toBeNull();
  await guarded.stop();
});
