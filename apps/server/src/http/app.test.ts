import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const post = (path: string, body: string, headers: Record<string, string> = {}) =>
  fetch(`${server.url}${path}`, { method: 'POST', body, headers: { 'content-type': 'application/json', ...headers } });

it('takes days of offline work in one upload, but no large body elsewhere', async () => {
  const large = JSON.stringify({ json: 'x'.repeat(2 * 1024 * 1024) });
  expect((await post('/trpc/sync.upload', large)).status).not.toBe(413);
  expect((await post('/trpc/invite.create', large)).status).toBe(413);
  expect((await post('/auth/v1/signup', large)).status).toBe(413);
});

it('keeps what the device of a session last said of itself', async () => {
  const person = await server.makePerson();
  const authorization = `Bearer ${await person.accessToken()}`;
  const ask = (headers: Record<string, string>) => post('/trpc/unknown', '{}', { authorization, ...headers });
  await ask({ 'x-quorvelane-version': '1.0.0', 'x-quorvelane-device': '{"model":"SM-A546E"}' });
  await ask({ 'x-quorvelane-version': '1.1.0', 'x-quorvelane-device': 'no JSON' });
  await ask({});
  const kept = server.services.store.sqlite
    .prepare<[string], string>('select client from sessions where account_id = ?')
    .pluck()
    .get(person.userId);
  expect(JSON.parse(kept ?? '')).toEqual({ version: '1.1.0' });
});

it('lets pages of this machine call it, and no others', async () => {
  const allowed = async (origin: string) =>
    (await post('/auth/v1/token', '{}', { origin })).headers.get('access-control-allow-origin');
  expect(await allowed('http://localhost:8081')).toBe('http://localhost:8081');
  expect(await allowed('https://clinic.example')).toBeNull();
});

it('says that the disk is full, saves nothing by halves, and goes on once there is room', async () => {
  const { sqlite } = server.services.store;
  const messages = vi.spyOn(console, 'error').mockReturnValue();
  // The browser's long name is kept with the sign-up and fits into no page that is there.
  const signUp = () =>
    post('/auth/v1/signup', JSON.stringify({ email: 'late@clinic.test', password: 'long enough' }), {
      'user-agent': 'x'.repeat(15_000),
    });

  sqlite.pragma(`max_page_count = ${sqlite.pragma('page_count', { simple: true })}`);
  expect((await signUp()).status).toBe(500);
  expect(messages).toHaveBeenCalledWith('POST /auth/v1/signup:', expect.stringMatching(/^The disk is full/));
  messages.mockRestore();

  sqlite.pragma('max_page_count = 4294967294');
  expect((await signUp()).status).toBe(200);
});
