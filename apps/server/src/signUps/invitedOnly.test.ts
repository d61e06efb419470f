/*
 * Tests who may open an account, and found a clinic, when the server is reachable publicly and
 * sign-up is set to `invited` or `open`. Requests go through the public origin, and codes are read
 * from a real mail server's messages. Each test calls `start` first and gets a server of its own,
 * because whether a clinic exists already changes who is let in. Clinics and invitations are
 * mostly written straight to the rows.
 */
import { INVITE_CODE_TTL_MS } from '@quorvelane/domain/teamPolicies';
import { afterEach, expect, it, vi } from 'vitest';
import type { PublicSettings } from '../publicSettings.ts';
import { fetchPublicly, publicly } from '../test/fetchPublicly.ts';
import { startMailServer } from '../test/startMailServer.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let mail: Awaited<ReturnType<typeof startMailServer>>;
let server: TestServer;
// The server stops before the mail server that it sends to.
afterEach(async () => {
  await server.stop();
  await mail.stop();
});

const start = async (signUp: PublicSettings['signUp']) => {
  mail = await startMailServer();
  server = await startTestServer({ publicly: { ...publicly, smtpUrl: mail.url, signUp } });
};

const post = (path: string, body: object, authorization = '') =>
  fetchPublicly(server)(`${publicly.origin}${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization },
    body: JSON.stringify(body),
  });

/** Signs up with a password, and enters the code; answers the reason of a refusal. */
const signUp = async (email: string) => {
  // The same for everybody: it must not tell who is invited, or has an account.
  expect((await post('/auth/v1/signup', { email, password: 'correct horse' })).status).toBe(200);
  // A refusal shows only here, when the code is entered, and not in the answer to the sign-up.
  return enterCode(email);
};

/**
 * Answers "in", or the code of the refusal. If no message was found, `token` is undefined and
 * `JSON.stringify` leaves it out of the request.
 */
const enterCode = async (email: string) => {
  const [token] = /\b\d{6}\b/.exec(mail.find(email)?.text ?? '') ?? [];
  const answer = await post('/auth/v1/verify', { type: 'email', email, token });
  return answer.ok ? 'in' : ((await answer.json()) as { code: string }).code;
};

const openClinic = () => {
  const { store, rows } = server.services;
  store.transaction(() => rows.write('organizations', { id: 'clinic', name: 'عيادة' }));
};
/**
 * `row` is spread last, so a test can override any default. `expires_at` is the end of the
 * invitation itself; a code has its own end in `code_expires_at`.
 */
const invite = (id: string, row: object) => {
  const { store, rows } = server.services;
  const expires_at = new Date(Date.now() + INVITE_CODE_TTL_MS).toISOString();
  store.transaction(() =>
    rows.write('user_organization_invites', { id, organization_id: 'clinic', status: 'pending', expires_at, ...row }),
  );
  return expires_at;
};

it('has no room for strangers once there is a clinic', async () => {
  await start('invited');
  // With no clinic yet, nobody needs an invitation: somebody has to found the first one.
  expect(await signUp('rana@clinic.test')).toBe('in');
  openClinic();
  expect(await signUp('stranger@clinic.test')).toBe('signup_disabled');
  // Whoever has an account comes in as before.
  expect(await signUp('rana@clinic.test')).toBe('in');

  // The capital letter is deliberate: the invitation must match the address in whatever case it
  // was written. It makes room for that address alone, so the stranger is still refused.
  invite('address', { invited_email: 'Sami@clinic.test' });
  expect(await signUp('stranger@clinic.test')).toBe('signup_disabled');
  expect(await signUp('sami@clinic.test')).toBe('in');
});

it('lets one person in for each invitation by a code, while that can be entered', async () => {
  await start('invited');
  openClinic();
  // Only the code has run out, one millisecond ago. The invitation is still pending and valid, and
  // makes no room all the same.
  invite('old', { code: '11111111', code_expires_at: new Date(Date.now() - 1).toISOString() });
  expect(await signUp('sami@clinic.test')).toBe('signup_disabled');
  invite('new', { code: '22222222', code_expires_at: new Date(Date.now() + INVITE_CODE_TTL_MS).toISOString() });
  expect(await signUp('sami@clinic.test')).toBe('in');
  // Sami's account has taken the one place that the code gave, though he has not entered that code
  // anywhere.
  expect(await signUp('stranger@clinic.test')).toBe('signup_disabled');
});

// Having an account is not enough to found a clinic once there is one. The test follows one
// stranger from outside, to taken out, to let in again.
it('founds no other clinic for a stranger whose account is older than the first one, nor for who was taken out of it', async () => {
  await start('invited');
  // Gives the status of the attempt to found a clinic. A missing account is created directly,
  // without the sign-up and its check, so that only the founding is tested.
  const found = async (email: string) => {
    const { accounts } = server.services;
    const account = accounts.findAccount({ email }) ?? (await accounts.createAccount({ email, confirmed: true }));
    const authorization = `Bearer ${(await accounts.startSession(account, 'password')).access_token}`;
    const preferences = { primaryHexColor: null, numberingSystem: 'follow_locale', hourCycle: 'h12' };
    const formats = { currencyDisplayPreference: 'standard', toothNumberingSystem: 'iso_3950' };
    const json = { name: `عيادة ${email}`, country: 'SY', preferences: { ...preferences, ...formats } };
    return (await post('/trpc/organization.create', { json }, authorization)).status;
  };
  expect(await signUp('stranger@clinic.test')).toBe('in');
  expect(await found('rana@clinic.test')).toBe(200);
  expect(await found('stranger@clinic.test')).toBe(403);
  // Rana already belongs to a clinic and may found another.
  expect(await found('rana@clinic.test')).toBe(200);
  invite('address', { invited_email: 'sami@clinic.test' });
  expect(await found('sami@clinic.test')).toBe(200);

  const { accounts, rows, store } = server.services;
  const membership = {
    user_id: accounts.findAccount({ email: 'stranger@clinic.test' })?.id,
    organization_id: 'clinic',
  };
  // Both calls write the row with the id "work": with a date the member is taken out, with null
  // the membership is in force again.
  const work = (disabled_at: string | null) =>
    store.transaction(() => rows.write('user_organization_associations', { id: 'work', ...membership, disabled_at }));
  work(new Date().toISOString());
  expect(await found('stranger@clinic.test')).toBe(403);
  work(null);
  expect(await found('stranger@clinic.test')).toBe(200);
});

// Strangers share a limited supply of codes. When it runs short, those who belong here must still
// get theirs, without the answer giving them away.
it('lets strangers send no thousands of messages from the mailbox of a clinic', async () => {
  await start('invited');
  await signUp('rana@clinic.test');
  openClinic();
  invite('address', { invited_email: 'sami@clinic.test' });
  const ask = async (email: string) => {
    const answer = await post('/auth/v1/signup', { email, password: 'correct horse' });
    return ((await answer.json()) as { code?: string }).code;
  };
  // Sent at once from 60 different addresses, so a limit for each address would not stop them. 20
  // get a message and 40 read that codes have run short.
  const asked = await Promise.all(Array.from({ length: 60 }, (_, name) => ask(`${name}@stranger.test`)));
  // Whoever gets no code reads so.
  expect(asked.filter((code) => code === 'codes_run_short')).toHaveLength(40);
  expect(mail.mails.filter(({ to }) => to.endsWith('@stranger.test'))).toHaveLength(20);

  // The same answer as for those who have an account, or an invitation of their own.
  for (const email of ['rana@clinic.test', 'sami@clinic.test']) {
    // The answer says that codes have run short although a message does leave. The test therefore
    // waits for one more mail before it reads the code.
    const before = mail.mails.length;
    expect(await ask(email)).toBe('codes_run_short');
    await vi.waitFor(() => expect(mail.mails.length).toBe(before + 1));
    expect(await enterCode(email)).toBe('in');
  }
  // With an invitation by code open, the server cannot tell by the address who was invited. Huda
  // gets a code although the strangers' supply had run short.
  invite('code', { code: '22222222', code_expires_at: new Date(Date.now() + INVITE_CODE_TTL_MS).toISOString() });
  expect(await signUp('huda@clinic.test')).toBe('in');
});

// The clinic exists and nobody is invited, which is where `invited` would refuse.
it('is open to everybody where that is wanted', async () => {
  await start('open');
  openClinic();
  expect(await signUp('stranger@clinic.test')).toBe('in');
});
