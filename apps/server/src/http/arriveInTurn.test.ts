/*
 * Checks that large request bodies and large WebSocket messages are read piece by piece over many
 * turns of the event loop. Both kinds of sender are streams made by hand, without a network, whose
 * `read` is supplied by the test, so it can count how often the server asks for more.
 */
import { IncomingMessage } from 'node:http';
import { Socket } from 'node:net';
import { Duplex, type Readable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeSyncStream } from '../sync/syncStream.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { MEGABYTE, receiveBody } from './receiveBody.ts';

let server: TestServer;
let stream: ReturnType<typeof makeSyncStream>;
beforeAll(async () => {
  server = await startTestServer();
  stream = makeSyncStream(server.services);
});
afterAll(() => {
  stream.close();
  return server.stop();
});

/** The start of a binary WebSocket message of 3.9 MB. */
const START = Buffer.from([0x82, 0xff, 0, 0, 0, 0, 0, 0x3b, 0x82, 0x60, 0, 0, 0, 0]);

const sendBody = (read: Readable['_read']) => {
  const request = Object.assign(new IncomingMessage(new Socket()), { url: '/trpc/sync.upload', _read: read });
  request.headers['content-length'] = String(60 * MEGABYTE);
  // The test destroys the request long before 60 MB have come, so a rejection is expected and
  // ignored.
  receiveBody(request, { take: () => true, leave: () => {} }, 'a clinic', false).catch(() => {});
  return request;
};

const sendMessage = (read: Readable['_read']) => {
  // Accepts and drops whatever the server writes, such as its answer to the handshake.
  const socket = new Duplex({ read, write: (_piece, _encoding, done) => done() });
  const request = Object.assign(new IncomingMessage(new Socket()), { method: 'GET', url: '/sync/stream' });
  const key = `${'A'.repeat(22)}==`;
  Object.assign(request.headers, { upgrade: 'websocket', 'sec-websocket-version': '13', 'sec-websocket-key': key });
  stream.handleUpgrade(request, socket, START);
  return socket;
};

it.each([
  ['requests', sendBody],
  ['messages to the sync stream', sendMessage],
])('serves everybody between the pieces of large %s, however many are sent at once', async (_, send) => {
  let pieces = 0;
  // All eight share one counter. The callback is a `function` because the stream to push to comes
  // as `this`.
  const senders = Array.from({ length: 8 }, () =>
    send(function (this: Readable) {
      // Whoever reads all that there is would else never come to an end.
      if (pieces++ < 400) this.push(Buffer.alloc(64 * 1024));
    }),
  );
  for (let turn = 0; turn < 30; turn++) await setImmediate();
  expect(pieces).toBeGreaterThan(30);
  // Over 30 turns this allows about three reads a turn for all senders together. Reading without
  // pauses would run through the 400 pieces, while the lower bound shows that the reading does go
  // on.
  expect(pieces).toBeLessThan(100);
  for (const sender of senders) sender.destroy();
});
