/*
 * Defines where the two support collections get their rows and under which query keys they are
 * cached. The tickets are loaded as one list; messages are loaded per conversation, whose id is
 * read from the filter of the query that asks for them. Both loaders parse row by row and report
 * what they drop. The sender's lookup in `createSupportDb` uses `readMessages` as well, so it sees
 * the same rows as the screen.
 */
import type { LoadSubsetOptions } from '@tanstack/db';
import type { QueryClient } from '@tanstack/react-query';
import type { SupportClient } from '../client/createSupportClient';
import { libredeskConversationSchema, libredeskMessageSchema } from '../rows/libredesk';
import type { SupportMessage, SupportTicket } from '../rows/supportRows';
import { createSupportCollection, readEqFilter, type SupportCollection } from './createSupportCollection';
import { parseRows } from './parseRows';

export const SUPPORT_TICKETS_COLLECTION_ID = 'support:tickets';
export const SUPPORT_MESSAGES_COLLECTION_ID = 'support:messages';
/**
 * Both keys begin with `support`, by which the store's `close` finds and removes them.
 */
export const SUPPORT_TICKETS_QUERY_KEY = ['support', 'tickets'] as const;
export const SUPPORT_MESSAGES_QUERY_KEY = ['support', 'messages'] as const;

export type TicketsCollection = SupportCollection<SupportTicket>;
export type MessagesCollection = SupportCollection<SupportMessage>;

type Options = {
  id?: string;
  queryClient: QueryClient;
  client: SupportClient;
  enabled: boolean;
  /** Called for each row of the helpdesk that can't be read. */
  onDroppedRow?: (detail: string) => void;
};

export const createSupportTicketsCollection = ({
  id = SUPPORT_TICKETS_COLLECTION_ID,
  client,
  onDroppedRow,
  ...options
}: Options): TicketsCollection =>
  createSupportCollection({
    ...options,
    id,
    // The same key for any subset: the list is loaded whole.
    queryKey: () => SUPPORT_TICKETS_QUERY_KEY,
    load: async (_, signal) =>
      parseRows(await client.listConversations(signal), libredeskConversationSchema, (index, message) =>
        onDroppedRow?.(`conversation at index ${index}: ${message}`),
      ),
  });

const ticketIdOf = (subset: LoadSubsetOptions) => readEqFilter(subset, 'ticket_id');

/**
 * For ticket `a` this gives `['support', 'messages', 'a']`. Without an id, or with an empty one,
 * it is the bare `['support', 'messages']`. Code that writes to the cache directly must use this
 * key too, or the collection won't find the rows.
 */
export const messagesKeyOf = (ticketId: string | null): readonly string[] =>
  ticketId ? [...SUPPORT_MESSAGES_QUERY_KEY, ticketId] : SUPPORT_MESSAGES_QUERY_KEY;
export const supportMessagesQueryKey = (subset: LoadSubsetOptions) => messagesKeyOf(ticketIdOf(subset));

/** The messages of one conversation, as the helpdesk has them. */
export const readMessages = async (
  { client, onDroppedRow }: Pick<Options, 'client' | 'onDroppedRow'>,
  ticketId: string,
  signal?: AbortSignal,
): Promise<SupportMessage[]> => {
  const { messages } = await client.getConversation(ticketId, signal);
  return parseRows(messages, libredeskMessageSchema, (index, message) =>
    onDroppedRow?.(`message at index ${index} of ticket ${ticketId}: ${message}`),
  );
};

type MessagesOptions = Options & {
  /** Called with loaded messages before they are shown. */
  onRead?: (messages: SupportMessage[]) => void;
};

export const createSupportMessagesCollection = ({
  id = SUPPORT_MESSAGES_COLLECTION_ID,
  client,
  onDroppedRow,
  onRead,
  ...options
}: MessagesOptions): MessagesCollection =>
  createSupportCollection({
    ...options,
    id,
    queryKey: supportMessagesQueryKey,
    // A conversation is loaded again each time it opens: there may be new answers.
    staleTime: 0,
    load: async (subset, signal) => {
      const ticketId = ticketIdOf(subset);
      // A query that names no ticket gets an empty list without a request, as messages can be read
      // only by conversation.
      if (!ticketId) return [];
      const messages = await readMessages({ client, onDroppedRow }, ticketId, signal);
      onRead?.(messages);
      return messages;
    },
  });
