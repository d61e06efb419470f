import { useMemo } from 'react';
import type { SupportMessage } from '../rows/supportRows';
import { useUnsentMessages } from './useUnsentMessages';

/** The last message that failed to be sent, by the conversation's id; by '' for one that would begin a conversation. */
export const useUnsentTickets = (): ReadonlyMap<string, SupportMessage> => {
  const messages = useUnsentMessages();
  return useMemo(
    () =>
      new Map(
        messages.filter(({ local_state }) => local_state === 'failed').map((message) => [message.ticket_id, message]),
      ),
    [messages],
  );
};
