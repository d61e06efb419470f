/*
 * Tests the hook behind a conversation's screen with a real store and a made-up helpdesk.
 * `openThread` renders the hook inside its providers and records what each render would show, so
 * tests can check the steps in between as well as the end. They cover a first message, failed
 * sends, marking as read and a store that isn't there yet.
 */
import { observable } from '@legendapp/state';
import { QueryClient } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import { isPendingMessage } from '../rows/supportRows';
import { createSupportDb, type SupportDb } from './createSupportDb';
import { makeHelpdesk } from './fixtures/makeHelpdesk';
import type { UnsentMessage } from './localMessages';
import { SupportDbContext } from './SupportDbContext';
import { useSupportThread } from './useSupportThread';

const openThread = (initialId: string | null, helpdesk = makeHelpdesk()) => {
  const unsent$ = observable<UnsentMessage[]>([]);
  const db = createSupportDb({ queryClient: new QueryClient(), client: helpdesk.client, enabled: true, unsent$ });
  const trackEvent = vi.fn();
  const onTicketCreated = vi.fn();
  /** All that was ever on screen. */
  const seen: string[] = [];
  // The wrapper reads this variable when it renders, so `give` has to render again after changing
  // it.
  let given: SupportDb | null = db;
  const { result, rerender, unmount } = renderHook(
    ({ ticketId }) => {
      const thread = useSupportThread(ticketId, { onTicketCreated });
      // Writes a render down as one string: `…` while loading, otherwise the texts, each followed
      // by its local state if it has one.
      seen.push(
        thread.isLoading ? '…' : thread.messages.map(({ content, local_state = '' }) => content + local_state).join(),
      );
      return thread;
    },
    {
      initialProps: { ticketId: initialId },
      wrapper: ({ children }: { children: ReactNode }) => (
        <TrackEventProvider value={trackEvent}>
          <SupportDbContext value={given}>{children}</SupportDbContext>
        </TrackEventProvider>
      ),
    },
  );
  const texts = () => result.current.messages.map(({ content }) => content);
  const give = (next: SupportDb | null, ticketId = initialId) => {
    given = next;
    rerender({ ticketId });
  };
  return { db, helpdesk, trackEvent, onTicketCreated, result, rerender, unmount, seen, texts, give };
};

it('stays in the conversation that its first message begins', async () => {
  const { result, rerender, onTicketCreated, trackEvent, helpdesk, seen, texts } = openThread(null);
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  // Forgets the renders during loading, so that the check below sees only those from the first
  // send on.
  seen.length = 0;
  await act(() => result.current.send(' مرحبًا '));
  expect(onTicketCreated).toHaveBeenCalledExactlyOnceWith('c1');
  // The screen's address doesn't name the conversation yet.
  await act(() => result.current.send('الطابعة لا تعمل'));
  // The address catches up with the conversation only now, and the messages must stay as they are.
  rerender({ ticketId: 'c1' });
  expect([texts(), result.current.status]).toEqual([['مرحبًا', 'الطابعة لا تعمل'], 'open']);
  expect(helpdesk.textsOf('c1')).toEqual(texts());
  // The set folds equal renders together. A moment of loading, an empty list or a message shown
  // twice would add an entry and fail the test.
  expect([...new Set(seen)]).toEqual([
    'مرحبًاsending',
    'مرحبًا',
    'مرحبًا,الطابعة لا تعملsending',
    'مرحبًا,الطابعة لا تعمل',
  ]);
  expect(trackEvent.mock.calls).toEqual([
    ['support:message_sent', { isNewTicket: true }],
    ['support:message_sent', { isNewTicket: false }],
  ]);
  // A text of mere white space is not sent, so the two messages remain.
  await act(() => result.current.send(' \n '));
  expect(texts()).toHaveLength(2);
});

it('keeps the place of a message that is sent again', async () => {
  const helpdesk = makeHelpdesk();
  helpdesk.open('a');
  const { result, texts } = openThread('a', helpdesk);
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  // From here on both sends end as failed.
  helpdesk.state.fault = 'lost';
  await act(() => result.current.send('أولًا'));
  await act(() => result.current.send('ثانيًا'));
  const [first, second] = result.current.messages.map(({ id }) => id) as [string, string];
  // The retry fails as well, but the message must stay ahead of the second one.
  await act(() => result.current.retry(first));
  expect(result.current.messages.map(({ content, local_state }) => [content, local_state])).toEqual([
    ['أولًا', 'failed'],
    ['ثانيًا', 'failed'],
  ]);
  act(() => result.current.discard(second));
  // Retrying a message that has been discarded must not bring it back.
  await act(() => result.current.retry(second));
  expect(texts()).toEqual(['أولًا']);
  helpdesk.state.fault = null;
  await act(() => result.current.retry(first));
  // The confirmed message has taken the place of the local one: one text, and nothing pending.
  expect([texts(), result.current.messages.some(isPendingMessage)]).toEqual([['أولًا'], false]);
});

it('marks as read what is seen, and does not press a helpdesk that refuses', async () => {
  const helpdesk = makeHelpdesk();
  helpdesk.open('a', ['سؤال', 'contact'], ['جواب', 'agent']);
  helpdesk.state.fault = 'lost';
  const { db } = openThread('a', helpdesk);
  const marks = () => helpdesk.calls.filter((call) => call === 'read a').length;
  await waitFor(() => expect(marks()).toBe(1));
  // Leaves time for a second request, which must not come: a refused mark isn't repeated by
  // itself.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  // One request was made, and the answer is still unread, since `markRead` lowers the count only
  // after the helpdesk has agreed.
  expect([marks(), db.tickets.get().rows[0]?.unread_count]).toEqual([1, 1]);
  helpdesk.state.fault = null;
  // A new answer is the occasion for the next attempt, which now succeeds and clears both unread
  // answers.
  act(() => db.applyEvent({ event: 'new_message', data: helpdesk.add('a', 'جواب آخر', 'agent') }));
  await waitFor(() => expect(db.tickets.get().rows[0]?.unread_count).toBe(0));
});

it('takes no message before the store is there to keep it', async () => {
  const { db, result, give } = openThread(null);
  expect(result.current.canSend).toBe(true);
  // Without a store the thread counts as loading and refuses input, since a message would have
  // nowhere to be kept.
  await act(async () => give(null));
  expect([result.current.isLoading, result.current.canSend]).toEqual([true, false]);
  await act(async () => give(db));
  expect(result.current.canSend).toBe(true);
});
