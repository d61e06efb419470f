import type { SupportMessage, SupportTicket } from '../rows/supportRows';

type Options = {
  /** A message from this thread began this conversation. */
  onTicketCreated?: (ticketId: string) => void;
};

export type SupportThread = {
  /** Confirmed, pending and failed ones, the oldest first. */
  messages: readonly SupportMessage[];
  status: SupportTicket['status'] | null;
  isLoading: boolean;
  /** Nothing could be read, so an empty thread says nothing. */
  hasFailed: boolean;
  send: (text: string) => Promise<void>;
  retry: (messageId: string) => Promise<void>;
  discard: (messageId: string) => void;
};

/** `ticketId` is null for a conversation that has not begun. */
export const useSupportThread = (_ticketId: string | null, _options: Options = {}): SupportThread => ({
  messages: [],
  status: null,
  isLoading: true,
  hasFailed: false,
  send: async () => {},
  retry: async () => {},
  discard: () => {},
});
