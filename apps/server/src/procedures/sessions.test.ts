import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { totpCode } from '../auth/secondFactors/totp.ts';
import { makeApiClient, makeAuthClient, startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
afterEach(() => void vi.useRealTimers());

const codeOf = (call: Promise<unknown>) =>
  call.then(
    () => 'done',
    (error) => error.data,
  );

/** The same person on one more device. */
const signInAgain = async (userId: string) => {
  const { accounts } = server.services;
  const auth = makeAuthClient(server.url);
  const { data } = await auth.setSession(await accounts.startSession(accounts.requireAccount(userId), 'password'));
  const accessToken = data.session?.access_token ?? '';
  const { sessionId = '' } = (await accounts.verifyAccessToken(accessToken)) ?? {};
  return { auth, accessToken, sessionId, api: makeApiClient(server.url, auth) };
};

it('lists where somebody is signed in, as each device last described itself, and when it was last here', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-27T08:00:00Z') });
  const { userId, api } = await server.makePerson();
  const tablet = await signInAgain(userId);
  const call = (device: object) =>
    fetch(`${server.url}/trpc/account.deletionStatus`, {
      headers: {
        authorization: `Bearer ${tablet.accessToken}`,
        'x-quorvelane-device': JSON.stringify(device),
      },
    });
  const iPad = { kind: 'tablet', vendor: 'apple', model: 'iPad Air', os: 'iPadOS', osVersion: '26' };
  await call(iPad);
  const seen = async () => (await api.sessions.list.query()).map(({ seenAt }) => seenAt.toISOString().slice(11, 19));
  vi.setSystemTime('2026-12-27T08:00:59Z');
  await call(iPad);
  expect(await seen()).toEqual(['08:00:59', '08:00:00']);
  vi.setSystemTime('2026-12-27T08:01:00Z');
  await call(iPad);
  expect(await seen()).toEqual(['08:00:59', '08:01:00']);

  const [own, other] = await api.sessions.list.query();
  expect(own).toMatchObject({ isCurrent: true, device: { kind: 'unknown' }, os: { name: 'Unknown' } });
  expect(other).toMatchObject({
    id: tablet.sessionId,
    isCurrent: false,
    device: { kind: 'tablet', vendor: 'apple', model: 'iPad Air' },
    os: { name: 'iPadOS', version: '26' },
    client: { name: 'Unknown' },
  });
});

it('ends a session for good, tells its device why, and takes what was begun there along', async () => {
  const { userId, api, email } = await server.makePerson();
  const lost = await signInAgain(userId);
  const invite = await lost.api.deviceLink.createInvite.mutate();
  await makeAuthClient(server.url).signInWithOtp({ email });
  const token = server.readCode(email);

  await api.sessions.revoke.mutate({ sessionId: lost.sessionId });
  expect((await lost.auth.refreshSession()).error?.code).toBe('session_revoked');
  expect(await api.sessions.list.query()).toHaveLength(1);
  expect((await api.deviceLink.watch.query({ id: invite.id, sinceVersion: 0 })).state).not.toBe('pending');
  expect((await makeAuthClient(server.url).verifyOtp({ type: 'email', email, token })).error?.code).toBe('otp_expired');
  expect(await codeOf(api.sessions.revoke.mutate({ sessionId: lost.sessionId }))).toMatchObject({ code: 'NOT_FOUND' });
});

it("neither shows nor ends somebody else's session", async () => {
  const [rana, stranger] = [await server.makePerson(), await server.makePerson()];
  const [own] = await rana.api.sessions.list.query();
  expect(await codeOf(stranger.api.sessions.revoke.mutate({ sessionId: own?.id ?? '' }))).toMatchObject({
    code: 'NOT_FOUND',
  });
  expect(await stranger.api.sessions.list.query()).toHaveLength(1);
  expect((await rana.auth.getUser()).error).toBeNull();
});

it('ends the own session as a sign-out there does', async () => {
  const { accessToken, api } = await server.makePerson();
  const [own] = await api.sessions.list.query();
  const token = await accessToken();
  await api.sessions.revoke.mutate({ sessionId: own?.id ?? '' });
  const { accounts } = server.services;
  await expect(accounts.requireSession(token)).rejects.toMatchObject({ code: 'session_not_found' });
});

it('refuses a session that owes a second factor, and names no reason', async () => {
  const { userId, auth } = await server.makePerson();
  const { data } = await auth.mfa.enroll({ factorType: 'totp' });
  const factorId = data?.id ?? '';
  await auth.mfa.challengeAndVerify({ factorId, code: totpCode(data && 'totp' in data ? data.totp.secret : '') });
  const { api, sessionId } = await signInAgain(userId);
  for (const call of [() => api.sessions.list.query(), () => api.sessions.revoke.mutate({ sessionId })]) {
    const refusal = await codeOf(call());
    expect(refusal).toMatchObject({ code: 'FORBIDDEN' });
    expect(refusal).not.toHaveProperty('assuranceReason');
  }
});
