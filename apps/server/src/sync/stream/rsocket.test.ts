import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { serveRSocket } from './rsocket.ts';

/** The first frame of a client, whose metadata has its token. */
const setUpFrame = (metadata: object): Buffer => {
  const mimeType = Buffer.concat([Buffer.from([16]), Buffer.from('application/json')]);
  const json = Buffer.from(JSON.stringify(metadata));
  const start = Buffer.alloc(18);
  start.writeUInt16BE((1 << 10) | 0x100, 4);
  const length = Buffer.alloc(3);
  length.writeUIntBE(json.length, 0, 3);
  return Buffer.concat([start, mimeType, mimeType, length, json]);
};

it('reads one short set-up from a client, who may be a stranger', async () => {
  const connect = () => {
    const close = vi.fn(() => {
      socket.readyState = 2;
    });
    const socket = Object.assign(new EventEmitter(), {
      OPEN: 1,
      readyState: 1,
      send: vi.fn(),
      close,
      terminate: close,
    });
    const setup = vi.fn(async () => 'session');
    serveRSocket(socket as unknown as WebSocket, { setup, async *stream() {} });
    const say = async (metadata: object) => {
      socket.emit('message', setUpFrame(metadata));
      await new Promise(setImmediate);
      return { reads: setup.mock.calls.length, isOpen: close.mock.calls.length === 0 };
    };
    return { say, end: () => socket.emit('close') };
  };
  const client = connect();
  expect(await client.say({ token: 'a' })).toEqual({ reads: 1, isOpen: true });
  expect(await client.say({ token: 'b' })).toEqual({ reads: 1, isOpen: false });
  expect(await client.say({ token: 'c' })).toEqual({ reads: 1, isOpen: false });
  const flood = connect();
  expect(await flood.say({ token: 'a'.repeat(20_000) })).toEqual({ reads: 0, isOpen: false });
  for (const { end } of [client, flood]) end();
});
