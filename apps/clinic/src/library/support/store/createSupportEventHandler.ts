/*
 * Turns live events of the helpdesk into writes to the two collections. A new message is stored
 * first, and then changes the preview and unread count of its ticket; a conversation update
 * changes only the ticket's status and count. Events that don't fit their schema are ignored, and
 * failed writes go to `onError`, so a bad event doesn't disturb the connection that delivers it.
 */
import { z } from 'zod';
import type { SupportRealtimeEvent } from '../realtime/createSupportRealtime';
import { isFromTeam, libredeskWireMessageSchema, toMessageRow, toTicketStatus } from '../rows/libredesk';
import { messagePreview, type SupportMessage } from '../rows/supportRows';
import type { MessagesCollection, TicketsCollection } from './supportCollections';
import { ticketPatchForMessage } from './ticketPatchForMessage';

/**
 * Bounds the memory of a handler that may live as long as the session.
 */
const MOST_REMEMBERED = 500;

const conversationUpdateSchema = z.object({
  uuid: z.string().min(1),
  status: z.string().nullish(),
  /** Lower than before when answers were read on another device. */
  unread_message_count: z.number().optional().catch(undefined),
});

type Options = {
  tickets: TicketsCollection;
  messages: MessagesCollection;
  /** Called for a message of a conversation that is not loaded. */
  onUnknownTicket: () => void;
  onError?: (what: string, error: unknown) => void;
  /** Called with new messages before they are shown. */
  onRead?: (messages: SupportMessage[]) => void;
};

/** Applies the helpdesk's live events to the collections. */
export const createSupportEventHandler = ({ tickets, messages, onUnknownTicket, onError, onRead }: Options) => {
  /** Ids of messages that were already counted as unread: an event may arrive more than once. */
  const known = new Set<string>();
  // A `Set` keeps the order of insertion, so its first entry is the oldest. The 501st id pushes
  // out the first, which leaves 500.
  const remember = (id: string) => {
    known.add(id);
    const [oldest] = known;
    if (known.size > MOST_REMEMBERED && oldest) known.delete(oldest);
  };

  const apply = (what: string, write: () => Promise<void>) =>
    void write().catch((error) => onError?.(`could not apply ${what}`, error));

  const takeMessage = (data: unknown) => {
    const parsed = libredeskWireMessageSchema.safeParse(data);
    if (!parsed.success) return;
    const message = toMessageRow(parsed.data);
    onRead?.([message]);
    apply('message', () => messages.utils.writeUpsert(message));
    // A repeated event still refreshes the message's row above, but stops here, before it could
    // raise the unread count a second time.
    if (known.has(message.id)) return;
    remember(message.id);
    const ticket = tickets.get(message.ticket_id);
    // The id is remembered by now, so a repeat of this event doesn't ask for the tickets again.
    if (!ticket) return onUnknownTicket();
    const patch = ticketPatchForMessage(ticket, {
      content: parsed.data.text_content?.trim() || messagePreview(message),
      created_at: message.created_at,
      fromTeam: isFromTeam(parsed.data),
    });
    apply('ticket preview', () => tickets.utils.writeUpdate(patch));
  };

  const takeConversation = (data: unknown) => {
    const parsed = conversationUpdateSchema.safeParse(data);
    if (!parsed.success || !parsed.data.status || !tickets.has(parsed.data.uuid)) return;
    const { uuid: id, status, unread_message_count: unread_count } = parsed.data;
    // A missing or damaged count leaves the stored one untouched. A count of 0 is written, as only
    // `undefined` is left out.
    const patch = { id, status: toTicketStatus(status), ...(unread_count !== undefined && { unread_count }) };
    apply('ticket status', () => tickets.utils.writeUpdate(patch));
  };

  return ({ event, data }: SupportRealtimeEvent): void => {
    if (event === 'new_message') takeMessage(data);
    else if (event === 'conversation_update') takeConversation(data);
  };
};
