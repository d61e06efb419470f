import type { SupportTicket } from '../rows/supportRows';

type Message = { content: string; created_at: string; fromTeam: boolean };

/** What a message changes in its conversation's row: the newest is the preview, and a new answer is unread. */
export const ticketPatchForMessage = (
  { id, last_message_at, unread_count }: SupportTicket,
  { content, created_at, fromTeam }: Message,
): Partial<SupportTicket> & Pick<SupportTicket, 'id'> => {
  const time = Date.parse(created_at);
  const last = Date.parse(last_message_at ?? '');
  const isNewest = Number.isNaN(last) || time >= last;
  const isSeen = time <= last;
  return {
    id,
    ...(isNewest && { last_message: content || null, last_message_at: created_at }),
    unread_count: unread_count + (fromTeam && !isSeen ? 1 : 0),
  };
};
