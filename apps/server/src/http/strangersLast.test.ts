/*
 * Checks that people at work are served, and their imports taken in, while others flood the server
 * or never finish sending. Some tests go through a real server, by fetch or raw sockets; others
 * call `receive` of their own `makeStrangersLast` with hand-built requests, so that they decide
 * when a body arrives. Floods are started without being awaited, and assertions made meanwhile
 * show how far they have come. Several expected counts follow from the limits in strangersLast.ts
 * and receiveBody.ts, so a change there can need new numbers here.
 */
import { IncomingMessage, ServerResponse } from 'node:http';
import { connect, Socket } from 'node:net';
import { MAX_UPLOAD_BYTES } from '@quorvelane/domain/upload';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { MEGABYTE, type ReceivedRequest } from './receiveBody.ts';
import { makeStrangersLast } from './strangersLast.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('answers whoever is signed in before hundreds of strangers who came earlier, and all of these in the end', async () => {
  const authorization = `Bearer ${await (await server.makePerson()).accessToken()}`;
  const calls = Array(20).fill('publicAlerts.list').join(',');
  // Spreading the array into an object gives the keys "0" to "19", one input for each of the
  // twenty calls in the batch.
  const input = encodeURIComponent(JSON.stringify({ ...Array(20).fill({ json: { locale: 'ar' } }) }));
  let answered = 0;
  const strangers = Array.from({ length: 300 }, async () => {
    const { status } = await fetch(`${server.url}/trpc/${calls}?batch=1&input=${input}`);
    answered += 1;
    return status;
  });
  expect((await fetch(`${server.url}/auth/v1/user`, { headers: { authorization } })).status).toBe(200);
  // The 300 were sent first, so fewer than 200 answers at this point show that the signed-in
  // request overtook at least a hundred of them.
  expect(answered).toBeLessThan(200);
  expect(new Set(await Promise.all(strangers))).toEqual(new Set([200]));
});

it('lets clinics and newcomers in while one account, which anybody can open, sends hundreds of calls', async () => {
  const tokenOf = async () => `Bearer ${await (await server.makePerson()).accessToken()}`;
  const [flooding, working] = [await tokenOf(), await tokenOf()];
  // Each request counts as twenty calls, so about ten of them use up the 200 that are answered at
  // once; the others wait for turns.
  const path = `/trpc/${Array(20).fill('sessions.list').join(',')}?batch=1&input={}`;
  let answered = 0;
  const flood = Array.from({ length: 300 }, async () => {
    const { status } = await fetch(server.url + path, { headers: { authorization: flooding } });
    answered += 1;
    return status;
  });
  // The flood must already be under way when the other two ask, else they might just be the first
  // to arrive.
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
  // All 200 go out in one write. `takesTurns` closes the socket as soon as a fourth request is
  // unanswered, which also ends the loop that reads below.
  socket.write(`GET /website HTTP/1.1\r\nhost: ${host}\r\n\r\n`.repeat(200));
  let text = '';
  for await (const part of socket.setEncoding('utf8')) text += part;
  // Splitting gives one part more than there are answers, so a length below 10 means eight answers
  // at most.
  expect(text.split('HTTP/1.1 200').length).toBeLessThan(10);
});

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
  // All thirty must have got as far as `hasPassword` before they leave: a request whose socket
  // closes while it waits for its turn is never served, and the count would stay below 30.
  await vi.waitFor(() => expect(checks).toHaveBeenCalledTimes(30));
  leaving.abort();
  await Promise.all(left);
  expect((await signIn(30)).status).toBe(400);
  // `settledResults` tells how the returned promises ended, not just that the calls were made; a
  // rejected one is a comparison that was given up.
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
  // One request has its turn and 2000 may wait, so the last of 2002 is refused. Both floods and
  // the single renewal make 4005 requests of 8 KB, some 31 MB, which stays within the 32 MB for
  // strangers: it is the line that is full, not the memory.
  const flood = (url: string) => Array.from({ length: 2002 }, () => ask(url)).at(-1);
  const renewal = '/auth/v1/token?grant_type=refresh_token';
  const refused = flood('/auth/v1/otp');
  const renewed = ask(renewal);
  // A new `ServerResponse` has the status 200 before anybody answers, so only `headersSent` proves
  // that the renewal was served.
  await vi.waitFor(() => expect([refused?.statusCode, renewed.headersSent]).toEqual([429, true]));
  expect(renewed.statusCode).toBe(200);
  const late = flood(renewal);
  await vi.waitFor(() => expect(late?.statusCode).toBe(503));
});

it('keeps no more of the uploads that one account never ends than fits, and takes what others save meanwhile', async () => {
  const { members } = await server.makeClinic({ rana: ['owner'] });
  const { host, port } = new URL(server.url);
  const headers = [`host: ${host}`, `content-length: ${60 * MEGABYTE}`];
  headers.push(`authorization: Bearer ${await (await server.makePerson()).accessToken()}`);
  const part = Buffer.alloc(10 * MEGABYTE);
  const sockets = Array.from({ length: 20 }, () => {
    const socket = connect(Number(port), '127.0.0.1').on('error', () => {});
    socket.write(`POST /trpc/sync.upload HTTP/1.1\r\n${headers.join('\r\n')}\r\n\r\n`);
    socket.write(part);
    // Without `resume`, an unread answer could keep the socket from closing, and `open` would
    // count it for ever.
    return socket.resume();
  });
  const open = () => sockets.filter(({ closed }) => !closed).length;
  // Six times 10 MB, with what is counted beside each body, fits into the 64 MB for arrivals at
  // work; a seventh would need more than 70.
  await vi.waitFor(() => expect(open()).toBe(6));
  const device = makeDevice(() => server.services, members.rana.userId);
  const { result } = await members.rana.api.sync.upload.mutate(device.draft());
  expect([result.refused, open()]).toEqual([[], 6]);
  for (const socket of sockets) socket.destroy();
});

describe('the largest import', () => {
  const PACKED_BYTES = 20 * MEGABYTE;

  /** Requests of two people, each from a network of its own, whose bodies arrive when the test says so. */
  const openDoor = async () => {
    const tokenOf = async () => `Bearer ${await (await server.makePerson()).accessToken()}`;
    const tokens = { importer: await tokenOf(), other: await tokenOf() };
    const { receive } = makeStrangersLast(server.services);
    let networks = 0;
    return (length: number, who: keyof typeof tokens = 'importer') => {
      // `remoteAddress` is a getter on `Socket`, so it can't simply be assigned. Each request gets
      // the next address, and thereby a network of its own.
      const socket = Object.defineProperty(new Socket(), 'remoteAddress', { value: `10.0.0.${++networks}` });
      const headers = { authorization: tokens[who], 'content-length': String(length) };
      const request: ReceivedRequest = Object.assign(new IncomingMessage(socket), {
        url: '/trpc/sync.upload',
        headers,
      });
      const answer = new ServerResponse(request);
      const serve = vi.fn();
      void receive(request, answer, serve);
      const send = async (bytes: number) => {
        for (let left = bytes; left > 0; left -= MEGABYTE) request.push(Buffer.alloc(Math.min(left, MEGABYTE)));
        // An empty buffer means that the reader has taken the pieces, so their room has been asked
        // for before the test goes on.
        await vi.waitFor(() => expect(request.readableLength).toBe(0), { interval: 1 });
      };
      const end = async () => {
        // No parser sets this here, and `receive` tells by it a whole request from one that was
        // cut off.
        request.complete = true;
        request.push(null);
        await vi.waitFor(() => expect(serve).toHaveBeenCalled());
      };
      return { request, answer, send, end };
    };
  };

  it.each([
    ['a byte', 1],
    ['all but the last byte', 2_850_000 - 1],
  ])('is taken in while somebody announces megabytes from sixty networks and sends %s', async (_, bytes) => {
    const ask = await openDoor();
    // With one byte each, the sixty take some 72 KB apiece and all fit. Nearly whole, they would
    // need over 160 MB of the 64, so some must give way, but not the importer.
    const unfinished = Array.from({ length: 60 }, () => ask(2_850_000, 'other'));
    for (const { send } of unfinished) await send(bytes);
    const { request, send, end } = ask(PACKED_BYTES);
    await send(PACKED_BYTES);
    await end();
    // `place` belongs to the room at work, which already holds the packed 20 MB; the largest text
    // must still fit beside it.
    expect(request.place?.take(MAX_UPLOAD_BYTES)).toBe(true);
    for (const one of unfinished) one.request.destroy();
  });

  it('arrives on a slow line while others send theirs whole', async () => {
    const ask = await openDoor();
    const slow = ask(PACKED_BYTES);
    await slow.send(PACKED_BYTES / 2);
    for (let count = 0; count < 2; count++) {
      const other = ask(PACKED_BYTES, 'other');
      await other.send(PACKED_BYTES);
      await other.end();
      expect(other.request.place?.take(MAX_UPLOAD_BYTES)).toBe(true);
      // No connection closes this answer, so the test does. Otherwise the first import would keep
      // its room, and two of this size exceed the room at work.
      other.answer.emit('close');
    }
    await slow.send(PACKED_BYTES / 2);
    await slow.end();
  });

  it('arrives on a slow line while a new account sends more than fits from ten networks', async () => {
    const ask = await openDoor();
    const slow = ask(PACKED_BYTES);
    await slow.send(PACKED_BYTES / 2);
    const others = Array.from({ length: 10 }, () => ask(PACKED_BYTES, 'other').request);
    // Eighty megabytes in all, for a room of 64 in which the slow import already has ten.
    for (const request of others) for (let sent = 0; sent < 8; sent++) request.push(Buffer.alloc(MEGABYTE));
    await vi.waitFor(() => expect(others.some(({ socket }) => socket.destroyed)).toBe(true));
    await slow.send(PACKED_BYTES / 2);
    await slow.end();
  });
});

it('keeps little of messages to the sync stream that never end, before anybody has shown a token', async () => {
  const { host, port } = new URL(server.url);
  const upgrade = ['connection: Upgrade', 'upgrade: websocket', 'sec-websocket-version: 13'];
  const headers = [`host: ${host}`, ...upgrade, `sec-websocket-key: ${'A'.repeat(22)}==`];
  // The start of a binary message of 3.9 MB.
  const start = Buffer.from([0x82, 0xff, 0, 0, 0, 0, 0, 0x3b, 0x82, 0x60, 0, 0, 0, 0]);
  const sockets = Array.from({ length: 14 }, () => {
    const socket = connect(Number(port), '127.0.0.1').on('error', () => {});
    socket.write(`GET /sync/stream HTTP/1.1\r\n${headers.join('\r\n')}\r\n\r\n`);
    // The message follows only once the server has answered the upgrade. It stays 100 KB short of
    // its announced length, so it never ends.
    return socket.once('data', () => socket.write(Buffer.concat([start, Buffer.alloc(3_800_000)])));
  });
  await vi.waitFor(() => expect(sockets.filter(({ closed }) => !closed).length).toBe(8), 5000);
  for (const socket of sockets) socket.destroy();
});

it('gives up what a stranger has not sent within half a minute', async () => {
  // This must come before `receive`, which sets its timer before its first await; so the clock can
  // be moved on right after the requests are made.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { receive } = makeStrangersLast(server.services);
  const ask = (length: string) => {
    const request = Object.assign(new IncomingMessage(new Socket()), { url: '/auth/v1/otp', method: 'POST' });
    request.headers['content-length'] = length;
    void receive(request, new ServerResponse(request), () => {});
    return request;
  };
  // The first body is small enough to be read, the second is over 16 KB and left to the routes.
  // The time limit holds for both.
  const requests = ['100', '1000000'].map(ask);
  vi.advanceTimersByTime(29_000);
  expect(requests.map(({ destroyed }) => destroyed)).toEqual([false, false]);
  vi.advanceTimersByTime(1000);
  expect(requests.map(({ destroyed }) => destroyed)).toEqual([true, true]);
  vi.useRealTimers();
});

it('opens the application for a clinic while requests from hundreds of networks never end', async () => {
  const { receive } = makeStrangersLast(server.services);
  let served = 0;
  const ask = (network: string, length = 0) => {
    const socket = Object.defineProperty(new Socket(), 'remoteAddress', { value: network });
    // Without a body the request counts as complete. The unfinished ones don't, so `giveUp` closes
    // their sockets instead of sending a refusal.
    const request = Object.assign(new IncomingMessage(socket), { url: '/', complete: length === 0 });
    if (length) request.headers['content-length'] = String(length);
    void receive(request, new ServerResponse(request), () => {
      served += 1;
    });
    return request;
  };
  // Number 300 becomes 10.0.1.44. Each unfinished request takes 8 KB and 64 KB of the 32 MB for
  // arrivals, so at most 455 fit and some 145 are cut off.
  const unfinished = Array.from({ length: 600 }, (_, number) => ask(`10.0.${number >> 8}.${number & 255}`, 100));
  for (let file = 0; file < 300; file++) ask('192.0.2.7');
  await vi.waitFor(() => expect(served).toBe(300));
  expect(unfinished.filter(({ socket }) => socket.destroyed).length).toBeGreaterThan(100);
  for (const request of unfinished) request.destroy();
});
