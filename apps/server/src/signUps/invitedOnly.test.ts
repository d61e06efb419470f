import { INVITE_CODE_TTL_MS } from '@quorvelane/domain/teamPolicies';
import { afterEach, expect, it } from 'vitest';
import type { PublicSettings } from '../publicSettings.ts';
import { fetchPublicly, publicly } from '../test/fetchPublicly.ts';
import { startMailServer } from '../test/startMailServer.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let mail: Awaited<ReturnType<typeof startMailServer>>;
let server: TestServer;
afterEach(async () => {
  await server.stop();
  await mail.stop();
});

const start = async (signUp: PublicSettings['signUp']) => {
  mail = await startMailServer();
  server = await startTestServer({ publicly: { ...publicly, smtpUrl: mail.url, signUp } });
};

/** Signs up with a password, and enters the code; answers the reason of a refusal. */
const signUp = async (email: string) => {
  const post = (path: string, body: object) =>
    fetchPublicly(server)(`${publicly.origin}/auth/v1${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  // The same for everybody: it must not tell who is invited, or has an account.
  expect((await post('/signup', { email, password: 'correct horse' })).status).toBe(200);
  const [token] = /\b\d{6}\b/.exec(mail.find(email)?.text ?? '') ?? [];
  const answer = await post('/verify', { type: 'email', email, token });
  return answer.ok ? 'in' : ((await answer.json()) as { code: string }).code;
};

const openClinic = () => {
  const { store, rows } = server.services;
  store.transaction(() => rows.write('organizations', { id: 'clinic', name: 'عيادة' }));
};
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
  expect(await signUp('rana@clinic.test')).toBe('in');
  openClinic();
  expect(await signUp('stranger@clinic.test')).toBe('signup_disabled');
  // Whoever has an account comes in as before.
  expect(await signUp('rana@clinic.test')).toBe('in');

  invite('address', { invited_email: 'Sami@clinic.test' });
  expect(await signUp('stranger@clinic.test')).toBe('signup_disabled');
  expect(await signUp('sami@clinic.test')).toBe('in');
});

it('lets one person in for each invitation by a code, while that can be entered', async () => {
  await start('invited');
  openClinic();
  invite('old', { code: '11111111', code_expires_at: new Date(Date.now() - 1).toISOString() });
  expect(await signUp('sami@clinic.test')).toBe('signup_disabled');
  invite('new', { code: '22222222', code_expires_at: new Date(Date.now() + INVITE_CODE_TTL_MS).toISOString() });
  expect(await signUp('sami@clinic.test')).toBe('in');
  expect(await signUp('stranger@clinic.test')).toBe('signup_disabled');
});

it('is open to everybody where that is wanted', async () => {
  await start('open');
  openClinic();
  expect(await signUp('stranger@clinic.test')).toBe('in');
});
