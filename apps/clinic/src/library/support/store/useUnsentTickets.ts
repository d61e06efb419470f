import { useMemo } from 'react';
import type { SupportMessage } from '../rows/supportRows';
import { useUnsentMessages } from './useUnsentMessages';

/** The last message that was not sent, by conversation; under '' the one that was to begin a new one. */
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
