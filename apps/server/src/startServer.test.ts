/*
 * Checks over real connections that a stop comes to its end while a stream is being opened, and
 * that answers on several paths carry the header against content guessing.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { expect, it } from 'vitest';
import { startTestServer } from './test/startTestServer.ts';

it('ends although a device opens its stream at that very moment', async () => {
  const server = await startTestServer();
  const { port } = new URL(server.url);
  const device = connect(Number(port), '127.0.0.1');
  await once(device, 'connect');
  // Listened for before the stop, since `once` misses a close that has already happened.
  const isClosed = once(device, 'close');

  // Not awaited yet, so that the request is written while the server is ending.
  const isStopped = server.stop();
  device.write(
    `GET /sync/stream HTTP/1.1\r\nHost: localhost:${port}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n` +
      'Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n',
  );
  await isStopped;
  await expect(isClosed).resolves.toBeDefined();
});

it('forbids browsers to guess the content type of any answer', async () => {
  const server = await startTestServer();
  const paths = ['/', '/outbox', '/auth/v1/settings', '/trpc/profile.get', '/sync/stream', '/objects/x', '/backups/x'];
  const told = paths.map(async (path) => (await fetch(server.url + path)).headers.get('x-content-type-options'));
  // One path without the header would add null to the set and fail the test.
  expect(new Set(await Promise.all(told))).toEqual(new Set(['nosniff']));
  await server.stop();
});
