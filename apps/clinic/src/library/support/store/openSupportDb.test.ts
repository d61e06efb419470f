/*
 * Tests a user's store from opening to closing, against a made-up helpdesk and a captured live
 * connection. They cover the unread count, the switched-off state, a change of user and an expired
 * session. The session and the query client are the application's shared ones, so they are set or
 * cleared around each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { queryClient } from '#/library/signedIn/queryClient';
import { SupportRequestError } from '../client/SupportError';
import type { SupportRealtimeHandler } from '../realtime/supportRealtime';
import { makeHelpdesk } from './fixtures/makeHelpdesk';
import { draftMessage } from './localMessages';
import { openSupportDb } from './openSupportDb';
import { supportUnreadCount$ } from './unreadCount';

/**
 * Replaced before each test. The mock below reads the variable when it is called, so each store
 * gets the current helpdesk.
 */
let helpdesk = makeHelpdesk();
/**
 * The handler that the open store has registered, through which a test can play the live
 * connection; null once it is closed.
 */
let live: SupportRealtimeHandler | null = null;
vi.mock('../client/getSupportClient', () => ({ getSupportClient: () => helpdesk.client }));
vi.mock('../realtime/supportRealtime', () => ({
  registerSupportRealtime: (next: SupportRealtimeHandler | null) => {
    live = next;
  },
}));

const signIn = (id: string) => session$.set({ user: { id } } as never);
const write = (content: string) => draftMessage({ id: `local:${content}`, ticketId: '', content });

beforeEach(() => {
  helpdesk = makeHelpdesk();
  signIn('rana');
});
afterEach(() => queryClient.clear());

it('counts what is unread, and catches up when the line is back', async () => {
  helpdesk.open('a', ['جواب', 'agent']);
  const { close } = openSupportDb('rana', true);
  await expect.poll(() => supportUnreadCount$.peek()).toBe(1);
  helpdesk.add('a', 'جواب آخر', 'agent');
  live?.onConnected();
  await expect.poll(() => supportUnreadCount$.peek()).toBe(2);
  // One list for opening and one for catching up. No conversation is open, so refetching the
  // messages adds no call.
  expect(helpdesk.calls).toEqual(['list', 'list']);
  close();
  expect([live, supportUnreadCount$.peek()]).toEqual([null, 0]);
});

it('sends no requests while it is switched off', async () => {
  const { db, close } = openSupportDb('rana', false);
  db.tickets.subscribe(() => {});
  await db.refetchTickets();
  expect([helpdesk.calls, live]).toEqual([[], null]);
  close();
});

it('neither sends nor shows a user’s messages once another has signed in', async () => {
  const { db, close } = openSupportDb('rana', true);
  let goOn = () => {};
  // Holds back the helpdesk's answer, so that the user can change while the first message is under
  // way.
  helpdesk.state.gate = new Promise((resolve) => {
    goOn = resolve;
  });
  const sent = Promise.allSettled([db.send(write('أولًا')), db.send(write('ثانيًا'))]);
  await expect.poll(() => helpdesk.calls).toContain('start أولًا');
  signIn('sami');
  close();
  goOn();
  // The first request had already gone out, but its answer comes after the change of user and is
  // refused. The second message doesn't go out at all.
  expect((await sent).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(helpdesk.calls).not.toContain('start ثانيًا');
  const next = openSupportDb('sami', true);
  expect([next.db.unsent$.peek(), db.collections.messages.size]).toEqual([[], 0]);
  next.close();
});

it('repeats a request with a new session when the old one has expired', async () => {
  signIn('lina');
  const refused = vi.fn(helpdesk.client.startConversation);
  // Only the first call fails; later ones reach the real fixture. Two calls and a single stored
  // text show that the retry doesn't double the message.
  refused.mockRejectedValueOnce(new SupportRequestError('starting a conversation', 401));
  helpdesk.client.startConversation = refused;
  const { db, close } = openSupportDb('lina', true);
  await db.send(write('مرحبًا'));
  expect([refused.mock.calls.length, db.unsent$.peek(), helpdesk.textsOf('c1')]).toEqual([2, [], ['مرحبًا']]);
  close();
});
