import { EventEmitter } from 'node:events';
import { IncomingMessage, ServerResponse } from 'node:http';
import { connect, Socket } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { atWork } from './atWork.ts';
import { makeStrangersLast } from './strangersLast.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('answers whoever is signed in before hundreds of strangers who came earlier, and all of these in the end', async () => {
  const authorization = `Bearer ${await (await server.makePerson()).accessToken()}`;
  const calls = Array(20).fill('publicAlerts.list').join(',');
  const input = encodeURIComponent(JSON.stringify({ ...Array(20).fill({ json: { locale: 'ar' } }) }));
  let answered = 0;
  const strangers = Array.from({ length: 300 }, async () => {
    const { status } = await fetch(`${server.url}/trpc/${calls}?batch=1&input=${input}`);
    answered += 1;
    return status;
  });
  expect((await fetch(`${server.url}/auth/v1/user`, { headers: { authorization } })).status).toBe(200);
  expect(answered).toBeLessThan(200);
  expect(new Set(await Promise.all(strangers))).toEqual(new Set([200]));
});

it('lets clinics and newcomers in while one account, which anybody can open, sends hundreds of calls', async () => {
  const tokenOf = async () => `Bearer ${await (await server.makePerson()).accessToken()}`;
  const [flooding, working] = [await tokenOf(), await tokenOf()];
  const path = `/trpc/${Array(20).fill('sessions.list').join(',')}?batch=1&input={}`;
  let answered = 0;
  const flood = Array.from({ length: 300 }, async () => {
    const { status } = await fetch(server.url + path, { headers: { authorization: flooding } });
    answered += 1;
    return status;
  });
  await Promise.race(flood);
  const [user, page] = await Promise.all([
    fetch(`${server.url}/auth/v1/user`, { headers: { authorization: working } }),
    fetch(`${server.url}/website`),
  ]);
  expect([user.status, page.status]).toEqual([200, 200]);
  expect(answered).toBeLessThan(150);
  expect(new Set(await Promise.all(flood))).toEqual(new Set([200]));
});

it('hangs up on whoever sends hundreds of requests without waiting for an answer', async () => {
  const { host, port } = new URL(server.url);
  const socket = connect(Number(port), '127.0.0.1');
  socket.write(`GET /website HTTP/1.1\r\nhost: ${host}\r\n\r\n`.repeat(200));
  let text = '';
  for await (const part of socket.setEncoding('utf8')) text += part;
  expect(text.split('HTTP/1.1 200').length).toBeLessThan(10);
}, 10_000);

it('compares no passwords for people who have gone', async () => {
  const checks = vi.spyOn(server.services.accounts, 'hasPassword');
  const signIn = (name: number, signal?: AbortSignal) =>
    fetch(`${server.url}/auth/v1/token?grant_type=password`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ email: `${name}@clinic.test`, password: 'guessed' }),
      signal,
    });
  const leaving = new AbortController();
  const left = Array.from({ length: 30 }, (_, index) => signIn(index, leaving.signal).catch(() => undefined));
  await vi.waitFor(() => expect(checks).toHaveBeenCalledTimes(30));
  leaving.abort();
  await Promise.all(left);
  expect((await signIn(30)).status).toBe(400);
  const dropped = checks.mock.settledResults.filter(({ type }) => type === 'rejected');
  expect(dropped.length).toBeGreaterThan(20);
  checks.mockRestore();
});

it('renews sessions while a neighbour floods the server, and never refuses them so that their devices sign out', async () => {
  const { receive } = makeStrangersLast(server.services);
  const ask = (url: string) => {
    const request = Object.assign(new IncomingMessage(new Socket()), { url, method: 'POST' });
    const answer = new ServerResponse(request);
    void receive(request, answer, () => answer.writeHead(200));
    return answer;
  };
  const flood = (url: string) => Array.from({ length: 2002 }, () => ask(url)).at(-1);
  const renewal = '/auth/v1/token?grant_type=refresh_token';
  const refused = flood('/auth/v1/otp');
  const renewed = ask(renewal);
  await vi.waitFor(() => expect([refused?.statusCode, renewed.headersSent]).toEqual([429, true]));
  expect(renewed.statusCode).toBe(200);
  const late = flood(renewal);
  await vi.waitFor(() => expect(late?.statusCode).toBe(503));
});

it('closes the oldest connection of a network that opens thousands, but none at work', () => {
  const strangersLast = makeStrangersLast(server.services);
  const destroy = vi.fn();
  const open = (name: string) => {
    const socket = Object.assign(new EventEmitter(), { remoteAddress: '192.0.2.7', destroy: () => destroy(name) });
    strangersLast.connect(socket as unknown as Socket);
    return socket as unknown as Socket;
  };
  atWork.add(open('clinic'));
  for (let number = 1; number <= 4001; number++) open(`stranger ${number}`);
  expect(destroy.mock.calls).toEqual([['stranger 1']]);
});
