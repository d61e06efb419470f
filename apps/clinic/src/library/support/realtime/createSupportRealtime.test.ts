/*
 * Drives the connection through fake sockets and a fake clock, without a network. `make` records
 * its sockets in `sockets` and wires the callbacks to the mocks in `tell`; `open` goes on until
 * the socket has opened and the join is sent, but not yet answered. From there a test plays the
 * helpdesk with `say`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createSupportRealtime, reconnectDelayMs, widgetSocketUrl } from './createSupportRealtime';

const session = { userId: 'rana', baseUrl: 'https://help.test/', inboxId: 'inbox', sessionToken: 'token' };

class Socket {
  onopen?: () => void;
  onmessage?: (message: { data: unknown }) => void;
  onclose?: () => void;
  sent: { type: string }[] = [];
  isClosed = false;
  constructor(readonly url: string) {}
  send = (text: string) => void this.sent.push(JSON.parse(text));
  close = () => {
    this.isClosed = true;
  };
  /**
   * A string goes out as it is, so that a test can send text that is no JSON; other values are
   * encoded first.
   */
  say = (frame: unknown) => this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) });
}

let sockets: Socket[];
const tell = { onEvent: vi.fn(), onConnected: vi.fn(), onDisconnected: vi.fn(), onRejected: vi.fn() };
const make = (getSession: () => Promise<typeof session | null> = async () => session) =>
  createSupportRealtime({
    getSession,
    createWebSocket: (url) => {
      sockets.push(new Socket(url));
      return sockets.at(-1) as unknown as WebSocket;
    },
    // At 0.5 the jitter factor is 0.8 + 0.4 * 0.5 = 1, so the pauses are exactly 1000 ms, 2000 ms
    // and so on.
    random: () => 0.5,
    ...tell,
  });

beforeEach(() => {
  sockets = [];
  vi.clearAllMocks();
  // The fake clock also moves `Date.now()`, by which the connection measures silence.
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

const open = async () => {
  const realtime = make();
  realtime.start();
  // Lets the promise of `getSession` settle; before that there is no socket.
  await vi.advanceTimersByTimeAsync(0);
  const [socket] = sockets as [Socket];
  socket.onopen?.();
  return { realtime, socket };
};

it('joins with the session and passes events on', async () => {
  const { realtime, socket } = await open();
  expect(socket.url).toBe('wss://help.test/widget/ws');
  expect(socket.sent).toEqual([{ type: 'join', token: 'token', data: { inbox_id: 'inbox' } }]);
  socket.say({ type: 'joined' });
  expect([realtime.isConnected(), tell.onConnected.mock.calls.length]).toEqual([true, 1]);
  // The first three are unreadable or have no type, `pong` only shows that the connection is
  // alive, and an `error` after `joined` doesn't count as a refusal.
  for (const noise of ['no json', 'null', { data: 1 }, { type: 'pong' }, { type: 'error' }]) socket.say(noise);
  socket.say({ type: 'new_message', data: { uuid: 'm' } });
  expect(tell.onEvent).toHaveBeenCalledExactlyOnceWith({ event: 'new_message', data: { uuid: 'm' } });
  expect(tell.onRejected).not.toHaveBeenCalled();
  realtime.stop();
  expect([socket.isClosed, realtime.isConnected(), tell.onDisconnected.mock.calls.length]).toEqual([true, false, 1]);
});

it('notices a silent connection, and reconnects with growing pauses until it is accepted', async () => {
  const { socket } = await open();
  socket.say({ type: 'joined' });
  await vi.advanceTimersByTimeAsync(29_000);
  // Three frames are the join and the pings after 10 and 20 seconds. The check at 30 seconds finds
  // more than the 25 allowed.
  expect([socket.sent.length, socket.isClosed]).toEqual([3, false]);
  await vi.advanceTimersByTimeAsync(1000);
  expect([socket.isClosed, tell.onDisconnected.mock.calls.length, sockets.length]).toEqual([true, 1, 1]);
  await vi.advanceTimersByTimeAsync(1000);
  // This socket closes before it has joined, so the attempts go on counting and the next pause is
  // 2000 ms.
  sockets[1]?.onclose?.();
  await vi.advanceTimersByTimeAsync(1999);
  expect(sockets).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(sockets).toHaveLength(3);
});

it('doesn’t reconnect after a refusal', async () => {
  const { socket } = await open();
  socket.say({ type: 'error' });
  await vi.advanceTimersByTimeAsync(100_000);
  expect([tell.onRejected.mock.calls.length, sockets.length, socket.isClosed]).toEqual([1, 1, true]);
});

it('opens nothing once it was stopped, nor without a session', async () => {
  const stopped = make();
  stopped.start();
  // The session is still awaited at this point, so stopping must also cancel the attempt under
  // way.
  stopped.stop();
  make(async () => null).start();
  await vi.advanceTimersByTimeAsync(100_000);
  expect(sockets).toEqual([]);
});

it('adds jitter to the pauses before reconnecting', () => {
  // The factor is 0.8 here. Attempt 6 would wait 64,000 ms, is capped at 60,000 and gives 48,000.
  expect([0, 1, 2, 6, 40].map((attempt) => reconnectDelayMs(attempt, () => 0))).toEqual([
    800, 1600, 3200, 48_000, 48_000,
  ]);
});

it('connects without encryption only to a helpdesk that has none', () => {
  expect(widgetSocketUrl('http://help.test')).toBe('ws://help.test/widget/ws');
});
