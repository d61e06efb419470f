import { serverNow } from '#/library/api/serverClock';
import { createId } from '#/utils/createId';
import type { SupportMessage } from '../rows/supportRows';

export const LOCAL_MESSAGE_PREFIX = 'local:';

export const newLocalMessageId = (): string => `${LOCAL_MESSAGE_PREFIX}${createId()}`;
export const isLocalMessageId = (id: string): boolean => id.startsWith(LOCAL_MESSAGE_PREFIX);

/** A message that the helpdesk doesn't have yet. */
export type UnsentMessage = SupportMessage & { local_state: 'sending' | 'failed' };

/** Makes an unsent message. Its time is the server's, by which the messages around it are dated. */
export const draftMessage = ({
  id,
  ticketId,
  content,
}: {
  id: string;
  /** Empty for a conversation that has not begun. */
  ticketId: string;
  content: string;
}): UnsentMessage => ({
  id,
  ticket_id: ticketId,
  content: content.trim(),
  author_type: 'customer',
  author_name: null,
  created_at: new Date(serverNow()).toISOString(),
  local_state: 'sending',
});
