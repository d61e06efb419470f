/*
 * Starts one server with a public origin and a start page in a temporary directory, and calls it
 * over HTTP and WebSocket as strangers, foreign pages and people who are signed in would. The
 * helpers for HTTP build on each other and end in one that asks under the public origin. The tests
 * share the server's accounts, counted attempts and told warnings, so those that create an account
 * take an email address of their own.
 */
import { once } from 'node:events';
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import type { Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { appRouter } from '../router.ts';
import { fetchPublicly, publicly } from '../test/fetchPublicly.ts';
import { openProcedures } from '../test/openProcedures.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { makeApp } from './app.ts';
import { callerAddress } from './callerAddress.ts';

/** What strangers try at the address of a server on which clinics rely. */

const HERE = publicly.origin;
const PASSWORD = 'correct horse';
const webRoot = mkdtempSync(join(tmpdir(), 'quorvelane-web-'));

let server: TestServer;
beforeAll(async () => {
  // Its start page answers whatever nobody else does.
  copyFileSync(new URL('../../../clinic/public/index.html', import.meta.url), join(webRoot, 'index.html'));
  server = await startTestServer({ publicly: { ...publicly, supportEmail: 'clinic"s@mail.example' }, webRoot });
});
afterAll(async () => {
  await server.stop();
  rmSync(webRoot, { recursive: true });
});

const visit = (path: string, init?: RequestInit, from?: string) =>
  fetchPublicly(server, from)(path.startsWith('/') ? HERE + path : path, init);
const send = (method: string, path: string, body: object, headers: Record<string, string> = {}, from?: string) =>
  visit(
    path,
    { method, body: JSON.stringify(body), headers: { 'content-type': 'application/json', ...headers } },
    from,
  );
const post = (path: string, body: object, headers?: Record<string, string>, from?: string) =>
  send('POST', path, body, headers, from);
const signIn = (email: string, password: string, from: string, headers?: Record<string, string>) =>
  post('/auth/v1/token?grant_type=password', { email, password }, headers, from);

/**
 * Connects to the server directly but names the public host, which the front door compares with
 * its origin. `once` rejects if an error comes before the opening, as when the front door destroys
 * the connection, so a promise that resolves means that the path was taken.
 */
const openSocket = async (path: string, origin: string) => {
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}${path}`, {
    origin,
    headers: { host: 'clinic.example' },
  });
  await once(socket, 'open');
  socket.terminate();
};

it.each([
  '/outbox',
  '/helpdesk',
  '/helpdesk/files/1',
  '/analytics',
  '/google-drive',
  '/google-drive/consent',
  '/google-calendar/consent',
  '/api/v1/widget/chat/conversations',
])('has no page %s', async (path) => {
  // The start page would answer an unknown path, so a 404 shows that these are kept from it as
  // well.
  expect((await visit(path)).status).toBe(404);
  expect((await post(path, {})).status).toBe(404);
});

/** What answers strangers: the way in, and what is the same for everybody. */
const OPEN_ROUTES = [
  'GET /*',
  'GET /apk-updates/latest',
  'GET /auth/v1/.well-known/jwks.json',
  'GET /auth/v1/user/identities/authorize',
  'GET /auth/v1/verify',
  'GET /c15t/init',
  'GET /map/:file{[a-z]+\\.json}',
  'GET /map/places.json',
  'GET /website',
  'GET /website/delete-account',
  'GET /website/privacy',
  'GET /website/terms',
  'POST /auth/v1/otp',
  'POST /auth/v1/passkeys/authentication/options',
  'POST /auth/v1/passkeys/authentication/verify',
  'POST /auth/v1/recover',
  'POST /auth/v1/signup',
  'POST /auth/v1/token',
  'POST /auth/v1/verify',
  'POST /batch/',
  'POST /c15t/subjects',
  'POST /flags/',
];

it('answers strangers by no other route or procedure than those that are for everybody', async () => {
  // This second app on the same services only lists the routes; the requests go to the running
  // server. Hono lists middleware under the method ALL.
  const routes = makeApp(server.services, { webRoot })
    .routes.filter(({ method }) => method !== 'ALL')
    .map(({ method, path }) => ({ method, path, name: `${method} ${path}` }));
  const answers = await Promise.all(
    routes.map(async ({ method, path, name }) => {
      const address = path.replace(/:\w+(\{.*\})?|\*/g, 'x');
      const { status } = await (method === 'GET' ? visit(address) : send(method, address, {}));
      // Only these three count as a refusal. A 400 for the empty body means that a stranger got as
      // far as the check of the input, so such a route has to be on the list.
      return [401, 403, 404].includes(status) ? [] : name;
    }),
  );
  // Hono lists a route once for each of its handlers, hence the set. The sorting goes by character
  // codes, and a new entry in OPEN_ROUTES has to keep to it.
  expect([...new Set(answers.flat())].sort()).toEqual(OPEN_ROUTES);

  const procedures = Object.keys(appRouter._def.procedures);
  // Here 401 alone is a refusal: a procedure that complains of its input first counts as open.
  const called = await Promise.all(
    procedures.map(async (name) => ((await post(`/trpc/${name}`, {})).status === 401 ? [] : name)),
  );
  expect(called.flat().sort()).toEqual(openProcedures.toSorted());
});

it('tells its pages whom people ask for help, and offers no chat that nobody reads', async () => {
  const address = await visit('/settings/support');
  expect(await address.text()).toContain('<meta name="quorvelane-support" content="clinic&quot;s@mail.example" />');
  // The page depends on the server's settings too: going by the date of its file, browsers could
  // keep one with an older address.
  expect(address.headers.get('last-modified')).toBeNull();
  const { flags } = await (await post('/flags/', { token: `phc_${'k'.repeat(43)}`, distinct_id: 'device' })).json();
  expect([flags.enable_support_inbox.enabled, flags.enable_custom_wallets.enabled]).toEqual([false, true]);
});

it('lets nobody choose as whom of Google or Apple to come in', async () => {
  const page = `${HERE}/auth/sign-in`;
  const path = `/auth/v1/authorize?provider=google&redirect_to=${encodeURIComponent(page)}`;
  const form = { method: 'POST', body: new URLSearchParams({ subject: 'google-owner' }) };
  // Once as a link, and once as a form that names a subject.
  for (const init of [undefined, form]) {
    const answer = await visit(path, init);
    const [address, fragment] = answer.headers.get('location')?.split('#') ?? [];
    expect(address).toBe(page);
    expect(Object.fromEntries(new URLSearchParams(fragment))).toMatchObject({ error_code: 'provider_disabled' });
    expect(fragment).not.toContain('access_token');
  }
});

it('answers at its address alone, and only its own pages', async () => {
  const own = await visit('/auth/v1/settings', { headers: { origin: HERE } });
  expect(own.headers.get('access-control-allow-origin')).toBe(HERE);
  expect(own.headers.get('strict-transport-security')).toMatch(/^max-age=\d+/);

  // These differ from the server's origin by name or port, or are this machine, whose pages count
  // only for a demonstration.
  for (const address of [
    'https://evil.example',
    'https://clinic.example:8443',
    'http://localhost',
    'http://127.0.0.1',
  ]) {
    expect((await visit(`${address}/`)).status, address).toBe(403);
    // Called by its right name, but from a foreign page: the front door refuses before the routes
    // see the request, so no CORS header is added either.
    const call = await visit('/auth/v1/settings', { headers: { origin: address } });
    expect([call.status, call.headers.get('access-control-allow-origin')], address).toEqual([403, null]);
    const leading = await visit(`/auth/v1/authorize?provider=google&redirect_to=${encodeURIComponent(`${address}/x`)}`);
    expect(leading.headers.get('location'), address).toMatch(/^https:\/\/clinic\.example#/);
    await expect(openSocket('/sync/stream', address), address).rejects.toThrow();
  }
  await openSocket('/sync/stream', HERE);
  // The support's chat, which isn't there.
  await expect(openSocket('/widget/ws', HERE)).rejects.toThrow();
});

it('lets the owner in while strangers guess the password, whatever addresses they make up', async () => {
  const email = 'owner@clinic.test';
  await server.services.accounts.createAccount({ email, password: PASSWORD, confirmed: true });
  // Each guess claims another address in the header, while `from` stays the same. Were the claims
  // believed, these would be twelve callers with one attempt each; as one caller, ten get an
  // answer about the password and two get 429.
  const guess = (name: number) =>
    signIn(email, `guess ${name}`, '203.0.113.7', { 'x-forwarded-for': `198.51.100.${name}` });
  const guesses = await Promise.all(Array.from({ length: 12 }, (_, name) => guess(name)));
  expect(guesses.filter(({ status }) => status === 429)).toHaveLength(2);

  // The owner comes from elsewhere and even claims the guesser's address: neither that claim nor
  // the failed guesses for this account may lock the owner out.
  const answer = await signIn(email, PASSWORD, '192.0.2.44', { 'x-forwarded-for': '203.0.113.7' });
  expect(answer.status).toBe(200);
  expect(answer.headers.get('set-cookie')).toMatch(/; Secure/);
});

it.each([
  ['192.0.2.1', '192.0.2.1'],
  ['203.0.113.7, 192.0.2.1:4711', '192.0.2.1'],
  ['2001:db8::1', '2001:db8::1'],
  ['[2001:db8::1]:4711', '2001:db8::1'],
  [undefined, '127.0.0.1'],
])('takes a caller whom the proxy names as %s for %s', (header, address) => {
  const request = { headers: { 'x-forwarded-for': header }, socket: { remoteAddress: '127.0.0.1' } as Socket };
  expect(callerAddress(request, { publicly })).toBe(address);
  expect(callerAddress(request, {})).toBe('127.0.0.1');
});

it('tells once that the proxy passes no WebSockets', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // Any value will do: the front door only looks whether an ordinary request has this header.
  const headers = { 'sec-websocket-key': 'dGhlIHNhbXBsZSBub25jZQ==' };
  await visit('/sync/stream', { headers });
  await visit('/sync/stream', { headers });
  // What was told is remembered as long as the front door stands, so an earlier test that sent
  // this header in an ordinary request would use the warning up.
  expect(warn.mock.calls).toEqual([[expect.stringContaining('Upgrade')]]);
  warn.mockRestore();
});

it('sends out addresses that browsers follow, and asks for passkeys of its name', async () => {
  const { accounts } = server.services;
  const account = await accounts.createAccount({ email: 'doctor@clinic.test', confirmed: true });
  const authorization = `Bearer ${(await accounts.startSession(account, 'password')).access_token}`;
  const style = (await (await visit('/map/light.json')).json()) as { sources: object };
  expect(JSON.stringify(style.sources)).toContain(`${HERE}/map/`);
  const asked = await (await post('/auth/v1/passkeys/registration/options', {}, { authorization })).json();
  expect(asked).toMatchObject({ options: { rp: { id: 'clinic.example' } } });

  const calls = ['support.session', 'googleCalendar.getConnectUrl'];
  // tRPC finds the input of a batched call by its position: 1 belongs to
  // `googleCalendar.getConnectUrl`, while `support.session` at 0 gets none.
  const input = encodeURIComponent(JSON.stringify({ 1: { json: { redirectUrl: `${HERE}/settings` } } }));
  const answers = await visit(`/trpc/${calls.join()}?batch=1&input=${input}`, { headers: { authorization } });
  expect(await answers.json()).toMatchObject(
    calls.map(() => ({ error: { json: { data: { code: 'PRECONDITION_FAILED' } } } })),
  );
});

it('tells whether a device that wants in is in the same house, where each has an address of its own', async () => {
  const { accounts } = server.services;
  const account = await accounts.createAccount({ email: 'nurse@clinic.test', confirmed: true });
  const authorization = `Bearer ${(await accounts.startSession(account, 'password')).access_token}`;
  const call = async (name: string, json: object, from: string) => {
    const answer = await post(`/trpc/deviceLink.${name}`, { json }, { authorization }, from);
    return ((await answer.json()) as { result: { data: { json: { id: string; qrSecret: string } } } }).result.data.json;
  };
  const { id, qrSecret } = await call('createRequest', { claimHash: '0'.repeat(64) }, '2001:db8:1:2::a');
  // `2::a` and `2::b` share their first 64 bits. With `102::a` the fourth group is 0x0102 instead
  // of 0x0002, so just 55 bits agree: comparing only the first 48 would take another house for the
  // same.
  expect(await call('inspect', { id, qrSecret }, '2001:db8:1:2::b')).toMatchObject({ sameNetwork: true });
  expect(await call('inspect', { id, qrSecret }, '2001:db8:1:102::a')).toMatchObject({ sameNetwork: false });
});
