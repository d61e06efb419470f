/*
 * Plays both ways of signing in one device with another against a running server: the new device
 * shows a code that a signed-in one inspects and approves, or it scans an invite and its user
 * confirms a number. The server, the owner and the stranger are shared, while each test gets a
 * fresh request in `device`. Versions count the steps of a request: 1 when opened, 2 when scanned,
 * 3 when approved. A poll that names the current version is held until the next step.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { hashOf, linkRequestsOf } from '../deviceLinks/linkRequests.ts';
import {
  makeApiClient,
  makeAuthClient,
  startTestServer,
  type TestPerson,
  type TestServer,
} from '../test/startTestServer.ts';

let server: TestServer;
let owner: TestPerson;
let stranger: TestPerson;
/** A device without a session. */
let anybody: ReturnType<typeof makeApiClient>;
beforeAll(async () => {
  server = await startTestServer();
  anybody = makeApiClient(server.url);
  owner = await server.makePerson();
  stranger = await server.makePerson();
});
afterAll(() => server.stop());

/**
 * The device keeps the secret and sends only its hash. Later calls show the secret, which the
 * server hashes and compares.
 */
const makeClaim = () => {
  const claimSecret = randomBytes(32).toString('base64url');
  return { claimSecret, claimHash: hashOf(claimSecret) };
};
/**
 * Turns a refusal into its code. A call that unexpectedly succeeds gives 'done', so the comparison
 * fails with a readable value.
 */
const codeOf = (call: Promise<unknown>) =>
  call.then(
    () => 'done',
    (error) => error.data.code,
  );

/** A device without a session that shows its code. */
const openRequest = async () => {
  const { claimSecret, claimHash } = makeClaim();
  const code = await anybody.deviceLink.createRequest.mutate({ claimHash });
  const claim = { id: code.id, claimSecret };
  // Version 0 is below that of any request, so a poll without an argument is answered at once.
  const poll = (sinceVersion = 0) => anybody.deviceLink.poll.query({ ...claim, sinceVersion });
  return { code, claim, poll };
};
type Opened = Awaited<ReturnType<typeof openRequest>>;
let device: Opened;
beforeEach(async () => {
  device = await openRequest();
});

it('lets a device in once its owner has approved it, and only once', async () => {
  const { code, claim, poll } = device;
  // Sent but not awaited: it is to be held while the owner scans. Should it reach the server after
  // the scan, it finds version 2 above 1 and gets the same answer.
  const waiting = poll(1);
  const seen = await owner.api.deviceLink.inspect.mutate({ id: code.id, qrSecret: code.qrSecret });
  expect(seen).toMatchObject({ state: 'scanned', sameNetwork: true });
  expect(await waiting).toMatchObject({ state: 'scanned', version: 2 });

  await owner.api.deviceLink.approve.mutate({ id: code.id });
  const { state, credential } = await poll(2);
  expect(state).toBe('ready');
  const redeem = () =>
    makeAuthClient(server.url).verifyOtp({ type: 'magiclink', token_hash: credential?.tokenHash ?? '' });
  // The first use signs in the owner, on a client that had no session. The second finds the
  // credential spent.
  expect((await redeem()).data.user?.id).toBe(owner.userId);
  expect((await redeem()).error?.code).toBe('otp_expired');
  expect(await owner.api.deviceLink.watch.query({ id: code.id, sinceVersion: 3 })).toMatchObject({ state: 'consumed' });
  await anybody.deviceLink.complete.mutate(claim);
});

it('signs a device in by the code on a computer, once its user confirms the number on both', async () => {
  const invite = await owner.api.deviceLink.createInvite.mutate();
  const { claimSecret, claimHash } = makeClaim();
  const joined = await anybody.deviceLink.scanInvite.mutate({ id: invite.id, qrSecret: invite.qrSecret, claimHash });
  // Joining made version 2, so asking from 1 is answered at once.
  const { matchChoices = [] } = await owner.api.deviceLink.watch.query({ id: invite.id, sinceVersion: 1 });
  expect(matchChoices).toContain(joined.matchCode);
  const right = { id: invite.id, matchCode: joined.matchCode };
  // The stranger is refused for the account, before any number is compared. Otherwise this attempt
  // could end the request, and the owner's approval below would fail.
  expect(await codeOf(stranger.api.deviceLink.approve.mutate(right))).toBe('NOT_FOUND');
  await owner.api.deviceLink.approve.mutate(right);
  const poll = { id: invite.id, claimSecret, sinceVersion: joined.version };
  expect(await anybody.deviceLink.poll.query(poll)).toMatchObject({ state: 'ready' });
});

it('ends the request after a wrong number', async () => {
  const invite = await owner.api.deviceLink.createInvite.mutate();
  const { claimHash } = makeClaim();
  await anybody.deviceLink.scanInvite.mutate({ id: invite.id, qrSecret: invite.qrSecret, claimHash });
  const approve = (matchCode: string) => codeOf(owner.api.deviceLink.approve.mutate({ id: invite.id, matchCode }));
  expect(await approve('7')).toBe('UNPROCESSABLE_CONTENT');
  // The first wrong number has ended the request, so the second attempt fails on its state. The
  // right number would be refused just the same.
  expect(await approve('7')).toBe('CONFLICT');
});

// Each row has a title, a call on the fresh request and the expected code. Approving by id alone
// fails because no account has a part in the request until it is inspected.
it.each<[string, (device: Opened) => Promise<unknown>, string]>([
  ['a wrong secret', ({ code: { id } }) => owner.api.deviceLink.inspect.mutate({ id, qrSecret: 'x' }), 'NOT_FOUND'],
  ['an id without its secret', ({ code: { id } }) => owner.api.deviceLink.approve.mutate({ id }), 'NOT_FOUND'],
  [
    "another device's claim",
    ({ code: { id } }) => anybody.deviceLink.poll.query({ id, claimSecret: 'x', sinceVersion: 0 }),
    'NOT_FOUND',
  ],
  [
    'a code that somebody else has scanned',
    async ({ code: { id, qrSecret } }) => {
      // The first scan ties the request to the stranger's account, so the owner comes too late
      // although the secret is right.
      await stranger.api.deviceLink.inspect.mutate({ id, qrSecret });
      return owner.api.deviceLink.inspect.mutate({ id, qrSecret });
    },
    'CONFLICT',
  ],
])('refuses %s', async (_, call, code) => {
  expect(await codeOf(call(device))).toBe(code);
});

// Each row has something that happens to an account between approval and sign-in, and the code
// with which the credential is then refused.
it.each<[string, (person: TestPerson) => unknown, string]>([
  [
    'a new password',
    ({ auth }) => auth.updateUser({ password: 'new password', current_password: 'old password' }),
    'otp_expired',
  ],
  [
    'a forgotten password that was replaced',
    async ({ email }) => {
      // A client of its own, without a session, as for somebody who can't sign in. The mailed code
      // gives it the session that `updateUser` needs.
      const auth = makeAuthClient(server.url);
      await auth.resetPasswordForEmail(email);
      await auth.verifyOtp({ type: 'recovery', email, token: server.readCode(email) });
      return auth.updateUser({ password: 'new password' });
    },
    'otp_expired',
  ],
  ['a sign-out of the other devices', ({ auth }) => auth.signOut({ scope: 'others' }), 'otp_expired'],
  ['a sign-out everywhere', ({ auth }) => auth.signOut({ scope: 'global' }), 'otp_expired'],
  [
    'a ban',
    ({ userId }) => server.services.rows.write('user_bans', { id: randomUUID(), user_id: userId }),
    'user_banned',
  ],
  ['the end of the account', ({ userId }) => server.services.accounts.removeAccount(userId), 'otp_expired'],
])('lets nobody in who was approved before %s', async (_, happen, refusal) => {
  // A person for each case: these events change passwords, end sessions or remove the account,
  // which would spoil the shared owner for other tests.
  const person = await server.makePerson({ password: 'old password' });
  const { code, poll } = device;
  await person.api.deviceLink.inspect.mutate({ id: code.id, qrSecret: code.qrSecret });
  await person.api.deviceLink.approve.mutate({ id: code.id });
  // The credential is fetched before the event. What is tested is one that a device already holds,
  // not whether a new one is given out.
  const { credential } = await poll();
  const result = (await happen(person)) as { error: unknown } | undefined;
  // Makes sure that the event itself succeeded. If it had failed, a refusal below would prove
  // nothing about it.
  expect(result?.error ?? null).toBeNull();
  const entered = await makeAuthClient(server.url).verifyOtp({
    type: 'magiclink',
    token_hash: credential?.tokenHash ?? '',
  });
  expect(entered.error?.code).toBe(refusal);
});

it('takes a code for a moment after the next one is shown, and no longer', async () => {
  const { code, claim } = device;
  const next = await anybody.deviceLink.rotateRequestCode.mutate(claim);
  expect(next.rotationsLeft).toBe(code.rotationsLeft - 1);
  const links = linkRequestsOf(server.services.store);
  const knows = () => {
    const request = links.find(code.id);
    return request && [code, next].map(({ qrSecret }) => links.knowsSecret(request, qrSecret));
  };
  // Right after the rotation both secrets are taken: somebody may have scanned the old code just
  // before the screen changed.
  expect(knows()).toEqual(['yes', 'yes']);
  // Only `Date` is faked, so timers go on as usual. After 15 seconds the replaced code is 'late',
  // which is told apart from an unknown one.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 15_000 });
  expect(knows()).toEqual(['late', 'yes']);
  // `Date.now()` is already the faked time here, so this is 10 minutes and 15 seconds after the
  // start.
  vi.setSystemTime(Date.now() + 10 * MINUTE_MS);
  expect(links.find(code.id)?.state).toBe('expired');
  vi.useRealTimers();
});

it('tells a device that waits when its request expires', async () => {
  const { code, poll } = device;
  // Moves the end of the request to 200 milliseconds from now in the stored row, so that the poll
  // is already waiting when it passes.
  server.services.store.sqlite
    .prepare("update link_requests set body = json_set(body, '$.until', ?) where id = ?")
    .run(Date.now() + 200, code.id);
  expect(await poll(1)).toMatchObject({ state: 'expired' });
});

it('holds ten polls for one request, and answers the others at once', async () => {
  const { code, poll } = device;
  let answered = 0;
  const polls = Array.from({ length: 500 }, async () => {
    const { state } = await poll(1);
    answered++;
    return state;
  });
  // Of 500 polls from version 1, ten stay and 490 are answered with the unchanged state. The limit
  // for one network is 1000 and plays no part.
  await vi.waitFor(() => expect(answered).toBe(490));
  await owner.api.deviceLink.inspect.mutate({ id: code.id, qrSecret: code.qrSecret });
  // Only the ten that were held see the scan. The others had returned before it.
  expect((await Promise.all(polls)).filter((state) => state === 'scanned')).toHaveLength(10);
});
