/*
 * Runs the support store against a fake helpdesk that can delay or lose requests and records its
 * calls. Messages leave through `db.send`, wait in `unsent$` and become rows once delivered;
 * answers come in by loading or through `db.applyEvent`. The tests compare three places: the
 * unsent list, the watched rows and what the helpdesk holds.
 */
import { observable } from '@legendapp/state';
import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { createSupportDb } from './createSupportDb';
import { makeHelpdesk } from './fixtures/makeHelpdesk';
import { draftMessage, newLocalMessageId, type UnsentMessage } from './localMessages';

/**
 * Passing the helpdesk and `unsent$` of a former store imitates a restart: the server and the
 * device keep their data, while the query cache is new.
 */
const openStore = (helpdesk = makeHelpdesk(), unsent$ = observable<UnsentMessage[]>([])) => {
  const tell = { onDroppedRow: vi.fn(), onError: vi.fn() };
  const queryClient = new QueryClient();
  const db = createSupportDb({ queryClient, client: helpdesk.client, enabled: true, unsent$, ...tell });
  const watch = (ticketId: string) => {
    const watcher = db.watchMessages(ticketId);
    // Rows are loaded on demand, so without a subscriber there would be nothing to read.
    watcher.subscribe(() => {});
    return () => watcher.get().rows.map(({ content }) => content);
  };
  const say = (content: string, ticketId = '') => db.send(draftMessage({ id: newLocalMessageId(), ticketId, content }));
  db.tickets.subscribe(() => {});
  const unsent = () => unsent$.peek().map(({ ticket_id, content, local_state }) => [ticket_id, content, local_state]);
  return { db, helpdesk, queryClient, unsent$, unsent, watch, say, ...tell };
};

/**
 * Turns rejections into a status, so that an expected failure doesn't end the test.
 */
const settled = (...promises: Promise<unknown>[]) =>
  Promise.allSettled(promises).then((all) => all.map(({ status }) => status));

it('loads watched conversations, and drops only rows that can’t be read', async () => {
  const helpdesk = makeHelpdesk();
  helpdesk.open('a', ['الطابعة لا تعمل', 'contact'], ['هل هي موصولة؟', 'agent']);
  // The unreadable row stands before the good one, so the test also shows that reading goes on
  // after it.
  helpdesk.open('b', ['سؤال آخر', 'contact']).messages.unshift({ uuid: '' } as never);
  const { db, queryClient, watch, onDroppedRow } = openStore(helpdesk);
  expect(db.tickets.get()).toEqual({ rows: [], isLoading: true, hasFailed: false });
  const [texts, others, ofNone] = [watch('a'), watch('b'), watch('')];
  await expect.poll(texts).toEqual(['الطابعة لا تعمل', 'هل هي موصولة؟']);
  await expect.poll(others).toEqual(['سؤال آخر']);
  await expect.poll(() => db.tickets.get().rows.map(({ id }) => id)).toEqual(['b', 'a']);
  expect(ofNone()).toEqual([]);
  // Watching the empty id asks the helpdesk for nothing.
  expect(helpdesk.calls.toSorted()).toEqual(['get a', 'get b', 'list']);
  expect(queryClient.getQueryData(['support', 'messages', 'a'])).toHaveLength(2);
  expect(onDroppedRow).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^message at index 0 of ticket b: /));
});

it('sends quickly written first messages into one conversation, in their order', async () => {
  const { db, helpdesk, unsent, watch, say } = openStore();
  const onCreated = vi.fn();
  db.setOnTicketCreated(onCreated);
  const begun = watch('');
  // None of the three has a conversation when it is written. The first begins 'c1', and the other
  // two belong to it before their turn comes, so only the first reports a new ticket.
  const sent = Promise.all([say(' مرحبًا '), say('الطابعة لا تعمل'), say('منذ الصباح')]);
  expect(unsent()).toEqual([
    ['', 'مرحبًا', 'sending'],
    ['', 'الطابعة لا تعمل', 'sending'],
    ['', 'منذ الصباح', 'sending'],
  ]);
  expect((await sent).map(({ isNewTicket }) => isNewTicket)).toEqual([true, false, false]);
  expect(onCreated).toHaveBeenCalledExactlyOnceWith('c1');
  expect([unsent(), begun()]).toEqual([[], []]);
  expect(helpdesk.textsOf('c1')).toEqual(['مرحبًا', 'الطابعة لا تعمل', 'منذ الصباح']);
  // The rows are there at once, without polling: sending has already put them into the collection.
  expect(watch('c1')()).toEqual(helpdesk.textsOf('c1'));
  expect(db.tickets.get().rows).toMatchObject([{ id: 'c1', last_message: 'منذ الصباح', unread_count: 0 }]);
});

it('shows an answer while a message is still on its way', async () => {
  const { db, helpdesk, watch, say } = openStore();
  helpdesk.open('a', ['سؤال', 'contact']);
  const texts = watch('a');
  await expect.poll(texts).toHaveLength(1);
  let goOn = () => {};
  // Holds the sending back until `goOn` is called, so that the answer arrives in between.
  helpdesk.state.gate = new Promise((resolve) => {
    goOn = resolve;
  });
  const sent = say('هل من أحد؟', 'a');
  db.applyEvent({ event: 'new_message', data: helpdesk.add('a', 'نعم', 'agent') });
  // The message on its way is kept in `unsent$` and is not yet a row, so it can't hold up the
  // answer.
  expect(texts()).toEqual(['سؤال', 'نعم']);
  goOn();
  await sent;
  expect(texts()).toEqual(['سؤال', 'نعم', 'هل من أحد؟']);
});

// With 'lost' the helpdesk never gets the message; with 'unanswered' it has it, but the sender
// sees an error as well. A retry must send again in the first case and not in the second.
it.each([
  ['in a conversation', 'a', 'lost'],
  ['in a conversation, though only the answer was lost', 'a', 'unanswered'],
  ['as the first', '', 'lost'],
  ['as the first, though only the answer was lost', '', 'unanswered'],
] as const)('keeps what was not sent over a restart, and sends it once: %s', async (_, ticketId, fault) => {
  const before = openStore();
  before.helpdesk.open('a', ['سؤال', 'contact']);
  before.helpdesk.state.fault = fault;
  // The first failure also fails the message waiting behind it. Were that one sent on its own
  // after an unanswered first message, it would begin a second conversation.
  expect(await settled(before.say('الطابعة لا تعمل', ticketId), before.say('منذ الصباح', ticketId))).toEqual([
    'rejected',
    'rejected',
  ]);
  before.db.close();

  const { db, helpdesk, unsent, unsent$, say } = openStore(before.helpdesk, before.unsent$);
  expect(unsent()).toEqual([
    [ticketId, 'الطابعة لا تعمل', 'failed'],
    [ticketId, 'منذ الصباح', 'failed'],
  ]);
  const onCreated = vi.fn();
  db.setOnTicketCreated(onCreated);
  helpdesk.state.fault = null;
  const [first, second] = unsent$.peek().map(({ id }) => id) as [string, string];
  // The second retry of `first` does nothing, because the message is then no longer marked as
  // failed. The new message queues behind both retries and so stays last.
  await Promise.all([db.retry(first), db.retry(first), db.retry(second), say('شكرًا', ticketId)]);
  const id = ticketId || 'c2';
  // Conversation 'a' already holds one message, which is skipped; a new conversation is compared
  // from its start.
  expect(helpdesk.textsOf(id).slice(ticketId ? 1 : 0)).toEqual(['الطابعة لا تعمل', 'منذ الصباح', 'شكرًا']);
  expect([unsent(), helpdesk.conversations.size]).toEqual([[], ticketId ? 1 : 2]);
  // The listener is told of 'c2' even if the conversation had begun before the restart and only
  // the retry found it.
  expect(onCreated.mock.calls).toEqual(ticketId ? [] : [['c2']]);
});

it('takes along into the new conversation what failed before it began', async () => {
  const { db, helpdesk, unsent, unsent$, say } = openStore();
  helpdesk.state.fault = 'lost';
  await settled(say('أولًا'));
  helpdesk.state.fault = null;
  await say('ثانيًا');
  // The failed message was written without a conversation and is now assigned to 'c1', but it
  // isn't sent again by itself.
  expect(unsent()).toEqual([['c1', 'أولًا', 'failed']]);
  db.discard(unsent$.peek()[0]?.id ?? '');
  expect([unsent(), helpdesk.textsOf('c1')]).toEqual([[], ['ثانيًا']]);
});

it('forgets a failed copy once the message is seen to have arrived', async () => {
  const { db, helpdesk, unsent, watch, say } = openStore();
  helpdesk.open('a');
  helpdesk.state.fault = 'unanswered';
  await settled(say('نعم', 'a'));
  expect(unsent()).toHaveLength(1);
  const texts = watch('a');
  // Loading the conversation brings the helpdesk's copy, which matches the unsent one by
  // conversation, words and time and so removes it.
  await expect.poll(texts).toEqual(['نعم']);
  expect(unsent()).toEqual([]);
  await settled(say('لا', 'a'));
  // The same must work when the copy comes in an event instead of by loading.
  db.applyEvent({ event: 'new_message', data: helpdesk.conversations.get('a')?.messages.at(-1) });
  expect([unsent(), texts()]).toEqual([[], ['نعم', 'لا']]);
});

it('shows a first message also when the helpdesk does not say what became of it', async () => {
  const { db, helpdesk, watch } = openStore();
  const onCreated = vi.fn();
  db.setOnTicketCreated(onCreated);
  const texts = watch('');
  // The first list request must be over, so that the second one counted below can only come from
  // sending.
  await expect.poll(() => db.tickets.get().isLoading).toBe(false);
  helpdesk.client.startConversation = async () => ({ messages: [] });
  await db.send(draftMessage({ id: 'local:1', ticketId: '', content: 'مرحبًا' }));
  // Without a message in the answer there is no conversation id. The text stays visible under an
  // id made from the local one, and the list is read again.
  expect([texts(), db.collections.messages.has('sent:local:1')]).toEqual([['مرحبًا'], true]);
  expect(helpdesk.calls).toEqual(['list', 'list']);
  expect(onCreated).not.toHaveBeenCalled();
});

it('removes a listener without removing the one that has replaced it', async () => {
  const { db, say } = openStore();
  const [leaving, coming] = [vi.fn(), vi.fn()];
  const removeLeaving = db.setOnTicketCreated(leaving);
  const removeComing = db.setOnTicketCreated(coming);
  // Removed after its successor was set, as when one screen replaces another; the remover may take
  // away only its own listener.
  removeLeaving();
  await say('مرحبًا');
  expect([leaving.mock.calls.length, coming.mock.calls.length]).toEqual([0, 1]);
  removeComing();
  await say('سؤال آخر');
  expect(coming).toHaveBeenCalledOnce();
});

it('counts each unread answer once, until the user or the helpdesk marks it as read', async () => {
  const helpdesk = makeHelpdesk();
  helpdesk.open('a', ['سؤال', 'contact'], ['جواب', 'agent']);
  const { db } = openStore(helpdesk);
  const ticket = () => db.tickets.get().rows[0];
  await expect.poll(() => ticket()?.unread_count).toBe(1);
  const answer = { event: 'new_message', data: helpdesk.add('a', 'جواب آخر', 'agent') };
  db.applyEvent(answer);
  // The same event may come twice; the count goes from 1 to 2, not to 3.
  db.applyEvent(answer);
  expect(ticket()).toMatchObject({ unread_count: 2, last_message: 'جواب آخر' });

  helpdesk.state.fault = 'lost';
  expect(await settled(db.markRead('a'))).toEqual(['rejected']);
  expect(ticket()?.unread_count).toBe(2);
  helpdesk.state.fault = null;
  const marked = db.markRead('a');
  // This answer arrives while the first two are being marked as read, so it must stay unread: 3 -
  // 2 = 1.
  db.applyEvent({ event: 'new_message', data: helpdesk.add('a', 'وأخيرًا', 'agent') });
  await marked;
  expect(ticket()?.unread_count).toBe(1);

  const update = (change: object) =>
    db.applyEvent({ event: 'conversation_update', data: { uuid: 'a', status: 'open', ...change } });
  update({ unread_message_count: 0 });
  expect(ticket()).toMatchObject({ unread_count: 0, status: 'open' });
  update({ status: 'closed' });
  update({ status: null, unread_message_count: 5 });
  // 'closed' is shown as 'resolved'. The last update changes nothing: a null status keeps the
  // former one, and the count of 5 is not taken over.
  expect(ticket()).toMatchObject({ unread_count: 0, status: 'resolved' });
});

it('fetches a conversation that it first hears of in an event', async () => {
  const { db, helpdesk } = openStore();
  await expect.poll(() => db.tickets.get().isLoading).toBe(false);
  // Opened after the list was loaded, so the store can't know this conversation when the event
  // arrives.
  helpdesk.open('a');
  db.applyEvent({ event: 'new_message', data: helpdesk.add('a', 'مرحبًا بك', 'agent') });
  await expect.poll(() => db.tickets.get().rows).toMatchObject([{ id: 'a', unread_count: 1 }]);
});

it('tells an empty list from one that could not be read', async () => {
  const helpdesk = makeHelpdesk();
  const list = helpdesk.client.listConversations;
  helpdesk.client.listConversations = async () => {
    throw new Error('refused');
  };
  const { db } = openStore(helpdesk);
  await expect.poll(() => db.tickets.get().hasFailed).toBe(true);
  // A refetch that is asked for also rejects, so the caller learns of the failure and not only the
  // list's state.
  await expect(db.refetchTickets()).rejects.toThrow('refused');
  helpdesk.client.listConversations = list;
  await db.refetchTickets();
  await expect.poll(() => db.tickets.get()).toEqual({ rows: [], isLoading: false, hasFailed: false });
});

it('keeps the identity of 2,000 messages of which one has changed', async () => {
  const { db, helpdesk } = openStore();
  helpdesk.open('a', ...Array.from({ length: 2000 }, (_, at) => [`${at}`, 'agent'] as const));
  const watcher = db.watchMessages('a');
  watcher.subscribe(() => {});
  await expect.poll(() => watcher.get().rows.length).toBe(2000);
  const { rows } = watcher.get();
  const messages = helpdesk.conversations.get('a')?.messages ?? [];
  Object.assign(messages[7] ?? {}, { content: 'changed' });
  await db.refetchMessages();
  // A copy with equal content is a new object, yet it must not replace the row that is already
  // there.
  db.applyEvent({ event: 'new_message', data: { ...messages[8] } });
  const after = watcher.get().rows;
  // Compares by reference: of 2,000 rows only the changed one may be a new object, or unchanged
  // messages would be drawn again.
  expect(after.filter((row, at) => row !== rows[at]).map(({ content }) => content)).toEqual(['changed']);
});
