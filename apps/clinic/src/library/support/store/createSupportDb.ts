/*
 * Builds the support store of one user from a collection of tickets, a collection of messages, a
 * sender for what is still unsent and a handler for live events. A message handed to `send` goes
 * through `deliver` to `start` or `sendInto`; these call the helpdesk and return a function that
 * shows the confirmed rows and updates the ticket. Messages that are loaded or arrive live pass
 * through `noteArrivals`, which tells the sender about them. The parts refer to each other through
 * closures, so none of these callbacks may run before the whole store has been built. `close` must
 * be called at the end, as the query cache outlives the store.
 */
import type { Observable } from '@legendapp/state';
import type { QueryClient } from '@tanstack/react-query';
import type { SupportClient } from '../client/createSupportClient';
import { libredeskConversationSchema, libredeskMessageSchema } from '../rows/libredesk';
import type { SupportMessage, SupportTicket } from '../rows/supportRows';
import { createSender, hasArrivedAs, hasHappenedSince } from './createSender';
import { createSupportEventHandler } from './createSupportEventHandler';
import type { UnsentMessage } from './localMessages';
import { parseRows } from './parseRows';
import {
  createSupportMessagesCollection,
  createSupportTicketsCollection,
  type MessagesCollection,
  messagesKeyOf,
  readMessages,
  SUPPORT_MESSAGES_COLLECTION_ID,
  SUPPORT_TICKETS_COLLECTION_ID,
  SUPPORT_TICKETS_QUERY_KEY,
  type TicketsCollection,
} from './supportCollections';
import { ticketPatchForMessage } from './ticketPatchForMessage';
import { watchRows } from './watchRows';

type Options = {
  queryClient: QueryClient;
  client: SupportClient;
  enabled: boolean;
  /** Messages that the device keeps until the helpdesk has them. */
  unsent$: Observable<UnsentMessage[]>;
  onDroppedRow?: (detail: string) => void;
  onError?: (what: string, error: unknown) => void;
};

type TicketCreatedListener = (ticketId: string) => void;

/**
 * A ticket without a last message is placed by the time it was created.
 */
const lastTimeOf = ({ last_message_at, created_at }: SupportTicket) => Date.parse(last_message_at ?? created_at);
const newestFirst = (one: SupportTicket, other: SupportTicket) => lastTimeOf(other) - lastTimeOf(one);
export const oldestFirst = (one: SupportMessage, other: SupportMessage) =>
  Date.parse(one.created_at) - Date.parse(other.created_at);

/** Numbers the stores, so that their collections get different ids: a new one may open before the old one closes. */
let storeCount = 0;

/**
 * One user's conversations, in memory. The helpdesk stores them; the device keeps only messages that are still unsent,
 * in `unsent$` beside the collections.
 */
export const createSupportDb = ({ queryClient, client, enabled, unsent$, onDroppedRow, onError }: Options) => {
  // Raised before the ids are made, so the first store has `support:tickets#1` and
  // `support:messages#1`.
  storeCount += 1;
  let onTicketCreated: TicketCreatedListener | null = null;
  const source = { queryClient, client, enabled, onDroppedRow };
  // Passes on only rows that the collection doesn't hold yet, so a conversation that is loaded
  // again doesn't report its old messages as arrivals.
  const noteArrivals = (rows: SupportMessage[]) => sender.noteArrivals(rows.filter(({ id }) => !messages.has(id)));

  const tickets = createSupportTicketsCollection({ ...source, id: `${SUPPORT_TICKETS_COLLECTION_ID}#${storeCount}` });
  const messages = createSupportMessagesCollection({
    ...source,
    id: `${SUPPORT_MESSAGES_COLLECTION_ID}#${storeCount}`,
    onRead: noteArrivals,
  });

  // Resolves without a request while the store is switched off. Otherwise a failed load rejects,
  // which lets callers such as `refresh` or the catch-up tell the failure from success.
  const refetch = async ({ utils }: TicketsCollection | MessagesCollection) => {
    if (enabled) await utils.refetch({ throwOnError: true });
  };
  const refetchTickets = () => refetch(tickets);
  const refetchMessages = () => refetch(messages);

  const showConfirmed = (rows: SupportMessage[]) =>
    void messages.utils.writeUpsert(rows).catch((error) => onError?.('could not show a sent message', error));

  // Brings the ticket's row up to date after a send. A conversation that has just begun has no row
  // yet, so it is inserted with the patch laid over it. An empty ticket id means that the answer
  // didn't tell which conversation it was, and the list is loaded again. A ticket that is already
  // held gets only the patch; one with an id that isn't held is left alone.
  const onSendConfirmed = async ({ ticket_id, content, created_at }: SupportMessage, started?: SupportTicket) => {
    // The user's own message doesn't raise the unread count: with `fromTeam: false`, a ticket with
    // 2 unread answers keeps 2.
    const patchOf = (ticket: SupportTicket) => ticketPatchForMessage(ticket, { content, created_at, fromTeam: false });
    try {
      const known = tickets.get(ticket_id);
      if (started) await tickets.utils.writeUpsert({ ...started, ...patchOf(started) });
      else if (!ticket_id) await refetchTickets();
      else if (known) await tickets.utils.writeUpdate(patchOf(known));
    } catch (error) {
      // The helpdesk has the message by now, and the callers don't await this function. The error
      // is therefore reported and not thrown.
      onError?.('could not update the ticket after a send', error);
    }
  };

  /** Stands in for the helpdesk's copy of a sent message where its answer can't be read. */
  const confirmedCopyOf = ({ local_state: _, ...message }: UnsentMessage, ticketId: string): SupportMessage => ({
    ...message,
    id: `sent:${message.id}`,
    ticket_id: ticketId,
  });

  // Finds the new conversation in what the helpdesk answered, from the best source to the poorest:
  // the whole row, then its bare `uuid`, then the ticket id of the first readable message.
  const startedTicketOf = (
    message: UnsentMessage,
    conversation: unknown,
    [first]: SupportMessage[],
  ): SupportTicket | undefined => {
    const parsed = libredeskConversationSchema.safeParse(conversation);
    if (parsed.success) return parsed.data;
    const uuid = (conversation as { uuid?: unknown } | null | undefined)?.uuid;
    // An empty `uuid` counts as missing, so the search goes on to the first message.
    const id = (typeof uuid === 'string' && uuid) || first?.ticket_id;
    // Without an id no row can be made. A confirmed copy then carries an empty ticket id, which
    // leads `onSendConfirmed` to refetch the list.
    if (!id) return undefined;
    const { content, created_at } = message;
    // A row made up from the sent message itself: it is the newest one, and nothing has been
    // answered yet, so nothing is unread.
    return { id, status: 'open', last_message: content, last_message_at: created_at, created_at, unread_count: 0 };
  };

  // Announces a conversation, whether the answer to `start` named it or `lookForStart` found it
  // later. The listener comes last: when a screen switches to the new ticket, the rows are already
  // cached under its key.
  const noteStart = (ticketId: string, rows: SupportMessage[]) => {
    // Without this, the sent message would vanish from the screen until the conversation is loaded.
    queryClient.setQueryData(messagesKeyOf(ticketId), rows);
    sender.noteStart(ticketId);
    onTicketCreated?.(ticketId);
  };

  // Sends at once, but leaves the changes to the store in the returned function, so the caller
  // decides when they happen. A failed request rejects before there is any such function.
  const start = async (message: UnsentMessage) => {
    const answer = await client.startConversation(message.content);
    const rows = parseRows(answer.messages, libredeskMessageSchema);
    const ticket = startedTicketOf(message, answer.conversation, rows);
    // The answer may hold messages of other authors too, so the customer's own is picked out.
    const confirmed =
      rows.find(({ author_type }) => author_type === 'customer') ?? confirmedCopyOf(message, ticket?.id ?? '');
    // The made-up copy is shown only if the answer had no readable message.
    const shown = rows.length > 0 ? rows : [confirmed];
    return () => {
      showConfirmed(shown);
      void onSendConfirmed(confirmed, ticket);
      if (ticket) noteStart(ticket.id, shown);
    };
  };

  const sendInto = async (message: UnsentMessage) => {
    const parsed = libredeskMessageSchema.safeParse(await client.sendMessage(message.ticket_id, message.content));
    // An unreadable answer is not a failed send, as the request itself went through. The copy gets
    // an id such as `sent:local:abc`, which `isLocalMessageId` no longer takes for a local one.
    const confirmed = parsed.success ? parsed.data : confirmedCopyOf(message, message.ticket_id);
    return () => {
      showConfirmed([confirmed]);
      void onSendConfirmed(confirmed);
    };
  };

  /** Looks for the conversation that a first message may have begun, though the answer was lost. */
  const lookForStart = async (message: UnsentMessage) => {
    for (const ticket of parseRows(await client.listConversations(), libredeskConversationSchema)) {
      // This check needs only the ticket's row, so a conversation that it rules out costs no
      // further request.
      if (!hasHappenedSince(message, ticket)) continue;
      const rows = await readMessages(source, ticket.id);
      // The unsent message has no ticket id yet. It is compared as if it belonged to the
      // conversation at hand.
      if (!rows.some((row) => hasArrivedAs({ ...message, ticket_id: ticket.id }, row))) continue;
      // Awaited, so that the ticket has its row before `noteStart` tells others about it.
      await tickets.utils.writeUpsert(ticket);
      noteStart(ticket.id, rows);
      return rows;
    }
    // No conversation matched: the caller then shows nothing and reports no arrivals.
    return [];
  };

  const sender = createSender({
    unsent$,
    deliver: (message) => (message.ticket_id ? sendInto(message) : start(message)),
    lookForIt: async (message) => {
      const rows = message.ticket_id ? await readMessages(source, message.ticket_id) : await lookForStart(message);
      // The rows go to the sender unfiltered here. `noteArrivals` leaves out rows that the
      // collection holds, and these are just being written to it.
      showConfirmed(rows);
      sender.noteArrivals(rows);
    },
  });

  return {
    collections: { tickets, messages },
    refetchTickets,
    refetchMessages,
    applyEvent: createSupportEventHandler({
      tickets,
      messages,
      onRead: noteArrivals,
      onUnknownTicket: () =>
        void refetchTickets().catch((error) => onError?.('could not refetch tickets for a new conversation', error)),
      onError,
    }),
    /** Sets the only listener. The returned function removes it, unless another has replaced it. */
    setOnTicketCreated: (listener: TicketCreatedListener) => {
      onTicketCreated = listener;
      return () => {
        if (onTicketCreated === listener) onTicketCreated = null;
      };
    },
    // Subtracts what was unread at the start instead of writing 0. With 2 unread at first and a
    // third answer during the request, 3 - 2 leaves 1. If another update has lowered the count to
    // 0 meanwhile, `Math.max` keeps it from becoming -2. A failed request rejects before the
    // write, so the count stays as it was.
    markRead: async (id: string) => {
      const seen = tickets.get(id)?.unread_count ?? 0;
      await client.markAsRead(id);
      // Messages that have arrived during the request are still unread.
      const unread_count = Math.max(0, (tickets.get(id)?.unread_count ?? 0) - seen);
      if (tickets.has(id)) await tickets.utils.writeUpdate({ id, unread_count });
    },
    unsent$,
    send: sender.send,
    retry: sender.retry,
    discard: sender.discard,
    tickets: watchRows(tickets, { queryClient, queryKey: SUPPORT_TICKETS_QUERY_KEY, order: newestFirst }),
    watchMessages: (ticketId: string) =>
      watchRows(messages, {
        queryClient,
        queryKey: messagesKeyOf(ticketId),
        where: { field: 'ticket_id', value: ticketId },
        order: oldestFirst,
      }),
    /** Ends the store, and removes its cached rows, so that the next user's store doesn't show them. */
    close: () => {
      sender.close();
      // Query keys match by their beginning, so this covers the tickets and the messages of each
      // conversation.
      queryClient.removeQueries({ queryKey: ['support'] });
    },
  };
};

export type SupportDb = ReturnType<typeof createSupportDb>;
