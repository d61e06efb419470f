/*
 * Runs the application's real connection with a stubbed `WebSocket` and server query, and switches
 * the user underneath it. Setting `session$` is enough to make it follow, as it listens to changes
 * of that state.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { type AuthSession, session$ } from '#/library/session/state';
import { SESSION_KEY, sessionStoreOf } from '../session/storedSession';
import { registerSupportRealtime } from './supportRealtime';

vi.mock('#/library/api/trpc', async () => {
  const { session$ } = await import('#/library/session/state');
  const query = async () => {
    // Read at each call, so the token shows for whom the session was fetched.
    const userId = session$.peek()?.user.id;
    return { userId, baseUrl: 'https://help.test', inboxId: 'inbox', sessionToken: `token of ${userId}` };
  };
  return { trpc: { support: { session: { query } } } };
});

class Socket {
  /**
   * The connection creates its sockets itself, so the class collects them for the test.
   */
  static all: Socket[] = [];
  onopen?: () => void;
  sent: string[] = [];
  isClosed = false;
  constructor() {
    Socket.all.push(this);
  }
  send = (text: string) => void this.sent.push(text);
  close = () => {
    this.isClosed = true;
  };
}
vi.stubGlobal('WebSocket', Socket);
// Removing the handler closes the connection, which outlives a test because it belongs to the
// module.
afterEach(() => registerSupportRealtime(null));

const signIn = (id: string) => session$.set({ user: { id } } as AuthSession);

it('disconnects when the user changes, also when another tab signs in somebody else', async () => {
  signIn('rana');
  registerSupportRealtime({ onEvent: () => {}, onConnected: () => {} });
  await vi.waitFor(() => expect(Socket.all).toHaveLength(1));
  signIn('sami');
  await vi.waitFor(() => expect(Socket.all).toHaveLength(2));
  const [old, next] = Socket.all as [Socket, Socket];
  next.onopen?.();
  expect([old.isClosed, next.sent]).toEqual([true, [expect.stringContaining('token of sami')]]);
  // The former user's stored session must be gone, while the new user's remains.
  const kept = await Promise.all(['rana', 'sami'].map((id) => sessionStoreOf(id).getItem(SESSION_KEY)));
  expect(kept).toEqual([null, expect.stringContaining('token of sami')]);
});
