/*
 * Drives `serveRSocket` without a network: an event emitter stands for the socket, and frames are
 * put together byte by byte. Each test emits frames as messages, gives the promises behind them a
 * turn of the event loop, and then looks at what was sent, closed or still held in memory. A
 * closing event ends each connection, since its timer would otherwise go on.
 */
import { randomBytes } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { setImmediate } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, it, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { serveRSocket } from './rsocket.ts';

/** The first frame of a client, whose metadata has its token. */
const setUpFrame = (metadata: object): Buffer => {
  // One byte with the length, 16, then the name. `setUp` steps over two of these to find the
  // metadata.
  const mimeType = Buffer.concat([Buffer.from([16]), Buffer.from('application/json')]);
  const json = Buffer.from(JSON.stringify(metadata));
  // Six bytes of header and the twelve that `setUp` skips; without the resume flag the types
  // follow at once.
  const start = Buffer.alloc(18);
  start.writeUInt16BE((1 << 10) | 0x100, 4);
  const length = Buffer.alloc(3);
  length.writeUIntBE(json.length, 0, 3);
  return Buffer.concat([start, mimeType, mimeType, length, json]);
};

/** Any other frame, of a stream that is called 1. */
const frameOf = (type: number, count: number, data = '') => {
  const start = Buffer.alloc(10);
  // The stream's number, then type and flags, then how many payloads are wanted: the request for a
  // stream and the one for more both have this count at byte 6.
  start.writeUInt32BE(1, 0);
  start.writeUInt16BE(type << 10, 4);
  start.writeUInt32BE(count, 6);
  return Buffer.concat([start, Buffer.from(data)]);
};
const REQUEST_STREAM = 6;
const REQUEST_MORE = 8;

it('reads one short set-up from a client, who may be a stranger', async () => {
  const connect = () => {
    // Changes the state as a real socket would; the third set-up below is ignored because of it.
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
      // The refusal is handled in a rejected promise, so it shows only after this turn.
      await setImmediate();
      return { reads: setup.mock.calls.length, isOpen: close.mock.calls.length === 0 };
    };
    return { say, end: () => socket.emit('close') };
  };
  const client = connect();
  expect(await client.say({ token: 'a' })).toEqual({ reads: 1, isOpen: true });
  // A second set-up on one connection ends it, and its token is not looked at.
  expect(await client.say({ token: 'b' })).toEqual({ reads: 1, isOpen: false });
  expect(await client.say({ token: 'c' })).toEqual({ reads: 1, isOpen: false });
  const flood = connect();
  // 20,000 characters are more than the 16,384 bytes that a set-up may have, so the handler is not
  // called.
  expect(await flood.say({ token: 'a'.repeat(20_000) })).toEqual({ reads: 0, isOpen: false });
  for (const { end } of [client, flood]) end();
});

it('sends back nothing of what comes with a keepalive: packed, megabytes of it are a few bytes', () => {
  const send = vi.fn();
  const socket = Object.assign(new EventEmitter(), { OPEN: 1, readyState: 1, send });
  serveRSocket(socket as unknown as WebSocket, { setup: async () => 'session', async *stream() {} });
  const keepalive = Buffer.alloc(100_000);
  keepalive.writeUInt16BE((3 << 10) | 0x80, 4);
  socket.emit('message', keepalive);
  // Six bytes of header and eight of position, out of 100,000 that came.
  expect(send.mock.calls[0]?.[0]).toHaveLength(14);
  socket.emit('close');
});

it.each([
  ['it was read', true],
  ['its client has left', false],
])('keeps nothing of a request once %s, though the stream goes on', async (_, isRead) => {
  setFlagsFromString('--expose-gc');
  // The flag adds `gc` only to contexts made after it was set, hence the new one.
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
    const frame = frameOf(REQUEST_STREAM, 0, JSON.stringify({ buckets: 'x'.repeat(100_000) }));
    socket.emit('message', frame);
    // Refers to the memory under the frame, which any slice of it that is still held would keep
    // alive.
    return new WeakRef(frame.buffer);
  };

  socket.emit('message', setUpFrame({ token: 'a' }));
  const sent = ask();
  await setImmediate();
  if (!isRead) socket.emit('close');
  // Gives the closed connection a turn before collecting. The stream itself still waits for `end`.
  await setImmediate();
  collect();
  expect(read).toEqual(isRead ? [['buckets']] : []);
  expect(sent.deref()).toBeUndefined();
  end.emit('end');
  socket.emit('close');
});

it.each([
  ['longer ones to whom has read them at once', 900, [300_000, 65_536, 131_072, 131_072]],
  ['no longer ones over a slow connection', 1100, [300_000, 65_536, 65_536, 65_536]],
])('sends payloads in parts that arrive in time, and %s', async (_, readAfterMs, expected) => {
  // Only the clock by which `Credit` measures is faked; `setImmediate` has to go on working.
  vi.useFakeTimers({ toFake: ['performance'] });
  const socket = Object.assign(new EventEmitter(), {
    OPEN: 1,
    readyState: 1,
    send: (frame: Buffer, sent: () => void) => {
      messages.push(frame);
      sent();
    },
  });
  const messages: Buffer[] = [];
  const payloads: Buffer[] = [];
  serveRSocket(socket as unknown as WebSocket, {
    setup: async () => 'session',
    async *stream(_session, _asked, { payloadLength }) {
      // The first payload is longer than advised, so it must be split: at 131,072 bytes a part,
      // 300,000 become three.
      for (let length = 300_000; ; length = payloadLength()) {
        const payload = randomBytes(length);
        payloads.push(payload);
        yield payload;
      }
    },
  });
  const say = async (frame: Buffer) => {
    socket.emit('message', frame);
    await setImmediate();
  };
  await say(setUpFrame({ token: 'a' }));
  await say(frameOf(REQUEST_STREAM, 1));
  for (let count = 0; count < 2; count++) {
    // After 900 ms the first answer doubles the length from 65,536 to 131,072. The second is for a
    // payload of 65,536, shorter than that, so it doubles nothing. After 1100 ms neither does.
    vi.advanceTimersByTime(readAfterMs);
    await say(frameOf(REQUEST_MORE, 1));
  }
  expect(payloads.map(({ length }) => length)).toEqual(expected);
  expect(Math.max(...messages.map(({ length }) => length))).toBeLessThan(140_000);
  // Without the six bytes of header, the parts must give the payloads again. The fourth was made
  // ahead but not asked for, so three are compared.
  const whole = Buffer.concat(messages.map((message) => message.subarray(6)));
  expect(whole.equals(Buffer.concat(payloads.slice(0, 3)))).toBe(true);
  // With the socket no longer open, the ending stream starts no new timer.
  socket.readyState = 3;
  socket.emit('close');
  vi.useRealTimers();
});
