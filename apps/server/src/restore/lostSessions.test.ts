/*
 * Checks which sessions a server opens again after it was restored from a copy that lacks them,
 * and which stay closed. The tests sign people in before and after the copy is made, put the copy
 * in the place of the data, and then use the tokens that were given out earlier. The clock is
 * moved by hand between these steps, so that a session clearly begins before or after the copy.
 */
import { cpSync, rmSync } from 'node:fs';
import type { Session } from '@supabase/auth-js';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import type { SessionAnswer } from '../auth/sessions.ts';
import { banUser, unbanUser } from '../operators/bans.ts';
import { makeAuthClient, startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { copyServer } from './copyServer.ts';

let server: TestServer;
let copy: string;
beforeEach(async () => {
  server = await startTestServer();
  // Beside the data folder: copyServer refuses a target that lies within the data or around it.
  copy = `${server.dataDir}-copy`;
});
afterEach(async () => {
  vi.useRealTimers();
  await server.stop();
  rmSync(copy, { recursive: true, force: true });
});

/**
 * Without fake timers, only Date is mocked: requests and timers go on in real time.
 */
const wait = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

/** One more device of this person. */
const signIn = ({ userId, email }: TestPerson): Promise<SessionAnswer> => {
  const { accounts } = server.services;
  return accounts.startSession(accounts.requireAccount(userId), 'otp', { email });
};

const restore = async () => {
  // The database must be closed before its folder is replaced. The old folder goes first, since
  // cpSync would leave files there that the copy lacks.
  await server.pause();
  rmSync(server.dataDir, { recursive: true });
  cpSync(copy, server.dataDir, { recursive: true });
  await server.restart();
};

const renew = async (refresh_token: string) => {
  const { data, error } = await makeAuthClient(server.url).refreshSession({ refresh_token });
  // AuthSessionMissingError has no code, so its name serves instead. If there is a refusal,
  // session is null in spite of its type.
  return { session: data.session as Session, refusal: error?.code ?? error?.name };
};

const isOpen = async ({ access_token }: Pick<SessionAnswer, 'access_token'>) =>
  (await server.services.accounts.verifyAccessToken(access_token)) !== undefined;

it.each([
  ['by the command', () => copyServer(server.dataDir, copy)],
  [
    'by hand',
    async () => {
      // Made this way, the copy has no copied_at value that copyServer would have written into it.
      await server.pause();
      cpSync(server.dataDir, copy, { recursive: true });
      await server.restart();
    },
  ],
])('opens the sessions again that began after a copy that was made %s', async (_, makeCopy) => {
  const rana = await server.makePerson();
  await makeCopy();
  wait(60);
  const [tablet, phone] = [await signIn(rana), await signIn(rana)];
  await restore();

  // Its access token still holds.
  const answer = await fetch(`${server.url}/auth/v1/user`, {
    headers: { authorization: `Bearer ${tablet.access_token}` },
  });
  expect(answer.status).toBe(200);
  wait(3600 * 10);
  const { session: next } = await renew(phone.refresh_token);
  const { accounts } = server.services;
  const found = await accounts.requireSession(next.access_token);
  // The restored database has no row of this session, so the method of the sign-in has to come
  // with the token.
  expect(found).toMatchObject({ userId: rana.userId, aal: 'aal1', amr: [{ method: 'otp' }] });
  expect(accounts.openerOf(found.sessionId)).toBe(rana.email);
  // The two devices from after the copy, and the one that makePerson had signed in before it.
  expect(accounts.listDevices(rana.userId)).toHaveLength(3);

  // A copied token is still noticed.
  wait(3600);
  const { session: second } = await renew(next.refresh_token);
  wait(3600);
  const { session: last } = await renew(second.refresh_token);
  // The first token was used up two renewals ago. Using it again ends the whole session, so the
  // newest access token is closed too.
  expect((await renew(phone.refresh_token)).refusal).toBe('refresh_token_already_used');
  expect(await isOpen(last)).toBe(false);
});

it('opens nothing else again', async () => {
  const [rana, sami, huda, banned] = [
    await server.makePerson(),
    await server.makePerson(),
    await server.makePerson(),
    await server.makePerson(),
  ];
  const signedOut = await signIn(rana);
  const { accounts, store } = server.services;
  const sessionOf = async ({ access_token }: SessionAnswer) => (await accounts.requireSession(access_token)).sessionId;
  accounts.endSession(await sessionOf(signedOut));
  const tidied = await signIn(rana);
  // The row is missing just as if it had been lost, but the session began before the copy: only
  // its time tells the difference.
  store.sqlite.prepare('delete from sessions where id = ?').run(await sessionOf(tidied));
  const factors = factorsOf(store);
  const factor = { account_id: sami.userId, type: 'phone', friendly_name: null, secret: null } as const;
  // Verified before the copy, so the restored server knows that a sign-in by otp alone isn't
  // enough for this account.
  factors.markVerified(factors.enroll({ ...factor, phone: '963944000000' }));
  wait(60);
  await copyServer(server.dataDir, copy);
  wait(60);
  const joined = await server.makePerson();
  const lost = {
    'signed out before the copy': signedOut,
    'tidied away before the copy': tidied,
    'of an account that the copy lacks': await signIn(joined),
    'without the second factor': await signIn(sami),
  };
  const ended = await signIn(huda);
  // Only the first three parts, without the facts from which a lost session is opened again.
  const ofEarlierBuild = (await signIn(rana)).refresh_token.split('.').slice(0, 3);
  const suspended = await signIn(banned);
  await restore();

  for (const [name, session] of Object.entries(lost)) {
    expect((await renew(session.refresh_token)).refusal, name).toBe('AuthSessionMissingError');
    expect(await isOpen(session), name).toBe(false);
  }
  // Whoever has that device must not go on reading there.
  await server.services.accounts.setPassword(huda.userId, 'new password');
  // The mocked clock hasn't moved since the sign-in, so the session began no later than the second
  // in which the new password ended all others. That is why isEnded compares with <=.
  expect((await renew(ended.refresh_token)).refusal).toBe('session_revoked');
  expect(await isOpen(ended)).toBe(false);
  // The facts are genuine, but belong to the token of another person, so they must not open this
  // one.
  const withFactsOfAnother = [...ofEarlierBuild, ...suspended.refresh_token.split('.').slice(3)];
  for (const parts of [ofEarlierBuild, withFactsOfAnother]) {
    expect((await renew(parts.join('.'))).refusal).toBe('AuthSessionMissingError');
  }
  const decision = { actorId: rana.userId, reason: 'other', note: 'x' } as const;
  banUser(server.services, banned.userId, decision);
  expect(await isOpen(suspended)).toBe(false);
  // Its device learns of the ban, and goes on after it.
  const { session: news } = await renew(suspended.refresh_token);
  // The renewal succeeds during the ban, but its access token opens nothing until the ban is
  // lifted; then the same token does.
  expect(await isOpen(news)).toBe(false);
  unbanUser(server.services, banned.userId, decision);
  expect(await isOpen(news)).toBe(true);

  // Whoever signs in from now on isn't lost: without its row, the session is over.
  wait(60);
  // The waits put this sign-in after the start of the restored server and before the next restart,
  // so a missing row can't be explained by the copy.
  const later = await signIn(rana);
  wait(60);
  server.services.store.sqlite.prepare('delete from sessions where account_id = ?').run(rana.userId);
  await server.restart();
  expect((await renew(later.refresh_token)).refusal).toBe('AuthSessionMissingError');
});
