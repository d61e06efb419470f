/*
 * Checks the rules that hold across the whole HTTP server: body sizes, batch sizes, origins,
 * content types, a full disk and redirects. Nearly all tests talk over real connections to one
 * server that is started once, so what a test changes there stays for those after it. `post` sends
 * the plain requests, and `openStream` tries the WebSocket, which is upgraded outside the routes.
 */
import { once } from 'node:events';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/** As a browser or phone opens the sync stream. */
const openStream = async (origin: string, host = new URL(server.url).host) => {
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}/sync/stream`, { origin, headers: { host } });
  // `once` rejects if the socket emits an error first, so a refused upgrade makes `openStream`
  // reject. The tests of foreign origins rely on that.
  await once(socket, 'open');
  socket.terminate();
};

const post = (path: string, body: string, headers: Record<string, string> = {}) =>
  fetch(`${server.url}${path}`, { method: 'POST', body, headers: { 'content-type': 'application/json', ...headers } });

it('takes days of offline work in one upload, but no large body elsewhere', async () => {
  const large = JSON.stringify({ json: 'x'.repeat(2 * 1024 * 1024) });
  // Without a session the upload fails anyway; what counts is that its size isn't the reason.
  expect((await post('/trpc/sync.upload', large)).status).not.toBe(413);
  expect((await post('/trpc/invite.create', large)).status).toBe(413);
  expect((await post('/auth/v1/signup', large)).status).toBe(413);
  // One other call in the batch is enough to lose the larger limit, which holds only where every
  // call is one of `sync`.
  expect((await post('/trpc/sync.upload,publicAlerts.list?batch=1', large)).status).toBe(413);
});

it('answers no request that would keep everybody else waiting with hundreds of calls', async () => {
  // The calls are joined by commas in the path. Ten stay below the limit of 20 calls for one
  // request, and a hundred exceed it.
  const ask = (calls: number) => post(`/trpc/${Array(calls).fill('publicAlerts.list').join(',')}?batch=1`, '{}');
  expect(await (await ask(10)).json()).toHaveLength(10);
  expect((await ask(100)).status).toBe(400);
});

it('keeps what the device of a session last said of itself', async () => {
  const person = await server.makePerson();
  const authorization = `Bearer ${await person.accessToken()}`;
  // The procedure needn't exist: the session and its client are noted before the router looks for
  // it.
  const ask = (headers: Record<string, string>) => post('/trpc/unknown', '{}', { authorization, ...headers });
  await ask({ 'x-quorvelane-version': '1.0.0', 'x-quorvelane-device': '{"model":"SM-A546E"}' });
  await ask({ 'x-quorvelane-version': '1.1.0', 'x-quorvelane-device': 'no JSON' });
  await ask({});
  const kept = server.services.store.sqlite
    .prepare<[string], string>('select client from sessions where account_id = ?')
    .pluck()
    .get(person.userId);
  // The second request replaced the whole entry, so the model from the first is gone, and its
  // unreadable device header added nothing. The third sent no such headers and left the entry as
  // it was.
  expect(JSON.parse(kept ?? '')).toEqual({ version: '1.1.0' });
});

/** Every part of the server that pages call, also the stream, which has its own way in. */
const ROUTES = [
  '/auth/v1/token?grant_type=password',
  '/auth/v1/authorize?provider=google',
  '/trpc/deviceLink.createRequest',
  '/batch/',
  '/c15t/subjects',
  '/sync/stream',
  '/analytics',
];

// Some of these only begin like an address of this machine, so comparing the start of the host
// wouldn't do. Browsers send `null` for pages without an origin of their own, such as sandboxed
// frames.
it.each([
  'https://clinic.example',
  'http://localhost.evil.test',
  'http://127.0.0.1.evil.test:3000',
  'http://evil.test:3000',
  'http://203.0.113.5',
  'null',
])('refuses calls from pages of %s', async (origin) => {
  const answers = await Promise.all(ROUTES.map((path) => post(path, '{}', { origin })));
  expect(answers.map(({ status }) => status)).toEqual(ROUTES.map(() => 403));
  expect(answers.map(({ headers }) => headers.get('access-control-allow-origin'))).toEqual(ROUTES.map(() => null));
  await expect(openStream(origin)).rejects.toThrow();
});

it.each(['http://localhost:8081', 'http://127.0.0.1:8081', 'http://[::1]:8081'])(
  'answers pages of this machine, as %s',
  async (origin) => {
    const paths = ROUTES.filter((path) => !/authorize|analytics/.test(path));
    const answers = await Promise.all(paths.map((path) => post(path, '{}', { origin })));
    // Any other status will do, as an empty object isn't valid input everywhere. Only the origin
    // is tested here.
    expect(answers.map(({ status }) => status)).not.toContain(403);
    expect(answers.map(({ headers }) => headers.get('access-control-allow-origin'))).toEqual(paths.map(() => origin));
    await openStream(origin);
  },
);

it('tells its time, also to pages of another port', async () => {
  const { headers } = await post('/trpc/invite.create', '{}', { origin: 'http://localhost:8081' });
  expect(Math.abs(Date.parse(headers.get('date') ?? '') - Date.now())).toBeLessThan(5000);
  // Browsers hide the date header from pages of another origin unless it is exposed by name.
  expect(headers.get('access-control-expose-headers')).toMatch(/\bdate\b/);
});

it('answers an emulator, which names the server as the origin of its stream', async () => {
  // An Android emulator reaches its host machine as 10.0.2.2. The origin is accepted because it
  // matches the Host header; the second call keeps the test server's own host, and the same origin
  // is refused.
  await openStream('http://10.0.2.2:3000', '10.0.2.2:3000');
  await expect(openStream('http://10.0.2.2:3000')).rejects.toThrow();
});

it.each(['text/plain', 'application/x-www-form-urlencoded', 'multipart/form-data; boundary=x', 'application/json-seq'])(
  'takes no body of the type %s, which foreign pages may send without asking',
  async (type) => {
    // Leaves four paths: the stream and the analytics lie beyond the first five, and the authorize
    // page is exempt because it takes a form.
    const paths = ROUTES.slice(0, 5).filter((path) => !path.includes('authorize'));
    const answers = await Promise.all(paths.map((path) => post(path, '{}', { 'content-type': type })));
    expect(answers.map(({ status }) => status)).toEqual(paths.map(() => 415));
  },
);

it('says that the disk is full, saves nothing by halves, and goes on once there is room', async () => {
  const { sqlite } = server.services.store;
  const messages = vi.spyOn(console, 'error').mockReturnValue();
  // The browser's long name is kept with the sign-up and fits into no page that is there.
  const signUp = () =>
    post('/auth/v1/signup', JSON.stringify({ email: 'late@clinic.test', password: 'long enough' }), {
      'user-agent': 'x'.repeat(15_000),
    });

  // Allows no more pages than there are now, so the next write that needs a new one fails as on a
  // full disk.
  sqlite.pragma(`max_page_count = ${sqlite.pragma('page_count', { simple: true })}`);
  expect((await signUp()).status).toBe(500);
  expect(messages).toHaveBeenCalledWith('POST /auth/v1/signup:', expect.stringMatching(/^The disk is full/));
  messages.mockRestore();

  // The highest page count that SQLite accepts. The database is shared, so the limit has to be
  // lifted for later tests too.
  sqlite.pragma('max_page_count = 4294967294');
  // The same email address signs up again, so the failed attempt has left no account in its way.
  expect((await signUp()).status).toBe(200);
});

it('leads links to the application to where it is developed', async () => {
  const developed = await startTestServer({ webAddress: 'http://localhost:8081' });
  // Not followed, since nothing needs to run at the address it leads to.
  const answer = await fetch(`${developed.url}/patients/0b18?tab=teeth`, { redirect: 'manual' });
  expect(answer.headers.get('location')).toBe('http://localhost:8081/patients/0b18?tab=teeth');
  await developed.stop();
});
