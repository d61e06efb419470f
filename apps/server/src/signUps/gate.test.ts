/*
 * Tests the gate for new accounts through a running server: an operator changes blocked domains
 * and the mode, and clients then try to get in by password, code, link or provider. One server and
 * its store serve all the tests, so most of them take a fresh domain from `newDomain`, compare
 * counts with those read before, and put back a changed mode. Refusals are matched by the first
 * words of their message, which is what the application goes by.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { GateMode } from '@quorvelane/superadmin-db/signUpGate';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { testIdentities } from '../auth/testIdentities.ts';
import { platformHistoryOf } from '../operators/platformHistory.ts';
import { makeOperator } from '../test/makeOperator.ts';
import { shortestTimes } from '../test/shortestTimes.ts';
import { makeAuthClient, startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { signUpGateOf } from './gate.ts';
import { signUpsOf } from './signUps.ts';

const PASSWORD = 'correct horse';
const REFUSAL = { message: expect.stringMatching(/^لا يمكن استخدام هذا العنوان لإنشاء حساب/) };

let server: TestServer;
let owner: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  owner = await makeOperator(server);
});
afterAll(() => server.stop());
// Some tests move the clock; the others need the real one.
afterEach(() => {
  vi.useRealTimers();
});

const gate = () => owner.api.platform.signupGate;
/**
 * Unless `acknowledgeExistingAccounts` is set, a domain on which accounts exist is not blocked but
 * refused.
 */
const block = (domain: string, acknowledgeExistingAccounts = false) =>
  gate().blockDomain.mutate({ domain, reason: 'موجة تسجيل', acknowledgeExistingAccounts });
const unblock = (domain: string) => gate().unblockDomain.mutate({ domain, reason: 'عيادة حقيقية' });
const setMode = (mode: GateMode) => gate().setMode.mutate({ mode, reason: 'بعد المراجعة' });
const attempts = async () => (await gate().status.query()).attempts;

let domains = 0;
/** A domain that nobody has seen yet. */
const newDomain = () => `spam${++domains}.example`;
const addressOn = (domain: string) => `${randomUUID()}@${domain}`;
const hasAccount = (email: string) => server.services.accounts.findAccount({ email }) !== undefined;

/**
 * Gives the error, or undefined once the sign-up went through, so that refusals and successes can
 * be compared directly.
 */
const signUp = async (email: string) =>
  (await makeAuthClient(server.url).signUp({ email, password: PASSWORD })).error ?? undefined;
/**
 * Expects no error even for a blocked domain, since the refusal comes only with the right code.
 * Returns the link from the message, which opens the account just as the code does.
 */
const askForCode = async (email: string) => {
  expect((await makeAuthClient(server.url).signInWithOtp({ email })).error).toBeNull();
  const message = server.services.outbox.list().find(({ to }) => to === email);
  return /http\S+verify\S+/.exec(message?.text ?? '')?.[0] ?? '';
};
/**
 * The default token is read from the newest message at the time of the call, so `askForCode` has
 * to come first.
 */
const enterCode = async (email: string, token = server.readCode(email)) =>
  (await makeAuthClient(server.url).verifyOtp({ type: 'email', email, token })).error ?? undefined;

/**
 * The outcome stands in the fragment of the address that the server redirects to. A followed
 * redirect would lose it, hence `manual`. Without such a header the result is an empty object.
 */
const follow = async (address: string, init?: RequestInit) => {
  const answer = await fetch(address, { redirect: 'manual', ...init });
  return Object.fromEntries(new URLSearchParams(answer.headers.get('location')?.split('#')[1]));
};
/**
 * Plays the browser: the client only hands out the provider's address, and posting `subject` there
 * chooses which test identity signs in.
 */
const enterWith = async (provider: 'google' | 'apple', subject: string) => {
  const client = makeAuthClient(server.url);
  const { data } = await client.signInWithOAuth({ provider, options: { skipBrowserRedirect: true } });
  return follow(data.url ?? '', { method: 'POST', body: new URLSearchParams({ subject }) });
};

it('refuses new accounts from a blocked domain and from those below it, on every way', async () => {
  const domain = newDomain();
  await block(domain);
  const before = await attempts();
  expect(await signUp(addressOn(domain))).toMatchObject(REFUSAL);

  const email = addressOn(`mail.${domain}`);
  const link = await askForCode(email);
  expect(await enterCode(email)).toMatchObject(REFUSAL);
  // The link comes from the same message as the code that was just refused, so this also shows
  // that a refusal does not use the message up.
  const followed = await follow(link);
  expect(followed).toMatchObject({ error_description: REFUSAL.message });
  expect(followed.access_token).toBeUndefined();
  expect(hasAccount(email)).toBe(false);
  // Three refusals: the password, the code and the link.
  expect(await attempts()).toEqual({ ...before, blocked: before.blocked + 3 });
  // "notspam1.example" ends in the letters of "spam1.example" but is no domain below it. Parents
  // are found label by label, not by comparing endings.
  expect(await gate().checkDomain.query({ domain: `not${domain}` })).toMatchObject({ overrideMatch: null });
});

it('refuses blocked addresses from Google, and lets the hidden ones from Apple in', async () => {
  await block('gmail.test');
  expect(await enterWith('google', 'google-layla')).toMatchObject({ error_description: REFUSAL.message });
  await unblock('gmail.test');
  // The same identity gets in after the refusal, so that left nothing behind which stands in its
  // way.
  expect(await enterWith('google', 'google-layla')).toHaveProperty('access_token');

  const hidden = testIdentities.find(({ subject }) => subject === 'apple-hidden')?.email ?? '';
  // The entry itself is accepted, but `isBlocked` asks for exempt providers before it looks at
  // entries, so it cannot shut out the hidden addresses. Blocking their own domain is refused
  // outright.
  await block('appleid.com');
  await expect(block(hidden)).rejects.toThrow('لا يمكن حظر');
  expect(await enterWith('apple', 'apple-hidden')).toHaveProperty('access_token');
});

it('counts no refusal as a wrong try: the same code opens the account once the domain is free', async () => {
  const domain = newDomain();
  const email = addressOn(domain);
  await block(domain);
  await askForCode(email);
  // Twelve refusals in a row must use up neither the code nor the tries allowed for it.
  for (let tries = 0; tries < 12; tries++) expect(await enterCode(email)).toMatchObject(REFUSAL);
  await unblock(domain);
  expect(await enterCode(email)).toBeUndefined();
  // Now the code has been used, so it fails for that reason and no longer because of the domain.
  expect(await enterCode(email)).toMatchObject({ code: 'otp_expired' });
});

it('lets those in who have an account, and tells nobody who has one', async () => {
  const domain = newDomain();
  const email = addressOn(domain);
  // Made directly in the store's accounts, before the block. The block then needs the
  // acknowledgement, because this account is on the domain.
  await server.services.accounts.createAccount({ email, confirmed: true });
  await block(domain, true);
  // One address has an account and the other has none, yet both answers must be equal, or the
  // difference would tell which is which.
  expect(await signUp(email)).toEqual(await signUp(addressOn(domain)));
  await askForCode(email);
  expect(await enterCode(email)).toBeUndefined();
});

it('knows throwaway addresses without being told', async () => {
  const email = addressOn('eu.mailinator.com');
  expect(await signUp(email)).toMatchObject(REFUSAL);
  // A whole address may be asked about as well. The match names the listed parent, not the
  // subdomain "eu.mailinator.com".
  expect(await gate().checkDomain.query({ domain: email })).toEqual({
    allowlistedAncestor: null,
    overrideMatch: null,
    overrideReason: null,
    vendoredMatch: 'mailinator.com',
    existingAccounts: 0,
  });
  await block('mailinator.com');
  // Taking away the operators' entry leaves the built-in list in force, and the answer says so.
  expect(await unblock('mailinator.com')).toEqual({ stillBlockedByVendoredList: 'mailinator.com' });
});

// Each mode makes one account by e-mail on a blocked domain and one by phone. In shadow the first
// counts as `wouldBlock` and the second, having no domain, as `allowed`; when off, nothing is
// counted and no decision is noted.
it.each([
  ['shadow', 'would_block', { wouldBlock: 1, allowed: 1 }],
  ['off', null, {}],
] as const)('refuses nobody in the mode "%s"', async (mode, decision, counted) => {
  const domain = newDomain();
  await block(domain);
  const before = await attempts();
  await setMode(mode);
  const email = addressOn(domain);
  await askForCode(email);
  expect(await enterCode(email)).toBeUndefined();
  // `newDomain` has raised the counter by one since the previous mode, so the last digit differs
  // and each mode opens a new account.
  const phone = `96394400000${domains % 10}`;
  await makeAuthClient(server.url).signInWithOtp({ phone });
  const token = server.readCode(phone);
  expect((await makeAuthClient(server.url).verifyOtp({ type: 'sms', phone, token })).error).toBeNull();

  const { accounts, store } = server.services;
  expect(signUpsOf(store).find(accounts.findAccount({ email })?.id ?? '')).toMatchObject({ decision });
  const { blocked, wouldBlock, allowed } = await attempts();
  const difference = { blocked: blocked - before.blocked, wouldBlock: wouldBlock - before.wouldBlock };
  // The zeros are the default that `counted` overrides, so a count that should not have moved is
  // checked too.
  expect({ ...difference, allowed: allowed - before.allowed }).toEqual({
    blocked: 0,
    wouldBlock: 0,
    allowed: 0,
    ...counted,
  });
  // The later tests share this server and rely on the gate being in force.
  await setMode('enforce');
  expect(await signUp(addressOn(domain))).toMatchObject(REFUSAL);
  expect(platformHistoryOf(store).about('signupGate')[0]).toMatchObject({
    actor_id: owner.userId,
    reason: 'بعد المراجعة',
    details: { before: mode, after: 'enforce' },
  });
});

it('counts the last seven days', async () => {
  const counts = signUpGateOf(server.services.store);
  // Thirty days ahead, the attempts of the earlier tests have left the window, so the counts start
  // from nothing.
  vi.setSystemTime(Date.now() + 30 * DAY_MS);
  counts.count('allowed');
  expect(counts.readAttempts()).toEqual({ allowed: 1 });
  // Six days later the window still begins on the day of the first attempt, so both count. One
  // more day moves its start past that day, and one attempt remains.
  vi.setSystemTime(Date.now() + 6 * DAY_MS);
  counts.count('allowed');
  expect(counts.readAttempts()).toEqual({ allowed: 2 });
  vi.setSystemTime(Date.now() + DAY_MS);
  expect(counts.readAttempts()).toEqual({ allowed: 1 });
});

it('lists what operators blocked, the newest first, once each', async () => {
  const [older, newer] = [newDomain(), newDomain()];
  // Pasted as an address in capitals and as a link, both are stored as plain domains. That is why
  // blocking the plain `newer` again is a conflict.
  await block(`ali@${older.toUpperCase()}`);
  await block(`https://${newer}/`);
  await expect(block(newer)).rejects.toMatchObject({ data: { code: 'CONFLICT', isUserFacing: true } });
  // Other tests have left entries too; the limit of two takes just the newest.
  const { data } = await gate().listDomains.query({ limit: 2, offset: 0 });
  const entry = { reason: 'موجة تسجيل', addedByName: null, addedByEmail: owner.email, addedAt: expect.any(String) };
  expect(data).toEqual([
    { domain: newer, ...entry },
    { domain: older, ...entry },
  ]);
  expect(await unblock(newer)).toEqual({ stillBlockedByVendoredList: null });
  await expect(unblock(newer)).rejects.toMatchObject({ data: { code: 'NOT_FOUND', isUserFacing: true } });
});

// Endings shared by many, single labels, IP addresses and nonsense are turned away when asked
// about as well as when blocked.
it.each(['com', 'com.sy', 'https://com.sy/', 'localhost', 'spam', '192.0.2.1', 'not a domain', '*.com'])(
  'refuses %j, which is no domain',
  async (domain) => {
    const refusal = { data: { code: 'BAD_REQUEST', isUserFacing: true } };
    await expect(block(domain)).rejects.toMatchObject(refusal);
    await expect(gate().checkDomain.query({ domain })).rejects.toMatchObject(refusal);
  },
);

it('asks before it blocks a domain with accounts', async () => {
  const { accounts } = server.services;
  const domain = newDomain();
  // Two of the three count: the domain itself and the one below it. The third only ends in the
  // same letters.
  for (const place of [domain, `mail.${domain}`, `not${domain}`]) {
    await accounts.createAccount({ email: addressOn(place), confirmed: true });
  }
  await expect(block(domain)).rejects.toMatchObject({
    message: expect.stringContaining('حسابان مسجّلان'),
    data: { code: 'PRECONDITION_FAILED' },
  });
  // The refused block must have left no entry.
  expect(await gate().checkDomain.query({ domain })).toMatchObject({ overrideMatch: null, existingAccounts: 2 });
  await block(domain, true);
});

it('counts a domain, and judges a hundred addresses, sooner than it could read the 20,000 accounts', async () => {
  const { accounts, store } = server.services;
  // Accounts are spread over 900 domains, so "clinic7.test" has 23 of them. One transaction keeps
  // the 20,000 inserts quick.
  store.transaction(() => {
    const insert = store.sqlite.prepare(
      "insert into accounts (id, email, created_at, updated_at) values (?, ?, '2026-01-01', '2026-01-01')",
    );
    for (let index = 0; index < 20_000; index++) insert.run(randomUUID(), `person${index}@clinic${index % 900}.test`);
  });
  const judge = () => signUpGateOf(store).judge('somebody@mail.clinic7.test');
  // Measured against reading the whole table on the same machine, so no fixed time limit is
  // needed. A count or a judgement that scanned all accounts would lose this comparison.
  const { counted, judged, all } = await shortestTimes({
    counted: () => accounts.countOnDomain('clinic7.test'),
    judged: () => Array.from({ length: 100 }, judge),
    all: () => store.sqlite.prepare('select * from accounts').all(),
  });
  expect(Math.max(counted, judged)).toBeLessThan(all);
});
