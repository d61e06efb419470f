import { EventEmitter, once } from 'node:events';
import { setImmediate } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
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
      await setImmediate();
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

it.each([
  ['it was read', true],
  ['its client has left', false],
])('keeps nothing of a request once %s, though the stream goes on', async (_, isRead) => {
  setFlagsFromString('--expose-gc');
  const collect: () => void = runInNewContext('gc');
  const socket = Object.assign(new EventEmitter(), { OPEN: 1, readyState: 1, send: () => {}, terminate: () => {} });
  const end = new EventEmitter();
  const read: unknown[] = [];
  serveRSocket(socket as unknown as WebSocket, {
    setup: async () => 'session',
    async *stream(_session, asked) {
      if (isRead) read.push(Object.keys(JSON.parse(String(asked.read()))));
      await once(end, 'end');
      yield Buffer.alloc(0);
    },
  });
  const ask = () => {
    const start = Buffer.alloc(10);
    start.writeUInt32BE(1, 0);
    start.writeUInt16BE(6 << 10, 4);
    const frame = Buffer.concat([start, Buffer.from(JSON.stringify({ buckets: 'x'.repeat(100_000) }))]);
    socket.emit('message', frame);
    return new WeakRef(frame.buffer);
  };

  socket.emit('message', setUpFrame({ token: 'a' }));
  const sent = ask();
  await setImmediate();
  if (!isRead) socket.emit('close');
  await setImmediate();
  collect();
  expect(read).toEqual(isRead ? [['buckets']] : []);
  expect(sent.deref()).toBeUndefined();
  end.emit('end');
  socket.emit('close');
});
