import type { SupportTicket } from '../rows/supportRows';

export type SupportInbox = {
  /** The newest first. */
  tickets: readonly SupportTicket[];
  unreadCount: number;
  isLoading: boolean;
  /** Nothing could be read, so an empty list says nothing. */
  hasFailed: boolean;
  /** Fails when the helpdesk cannot be asked. */
  refresh: () => Promise<void>;
};

export const useSupportInbox = (): SupportInbox => ({
  tickets: [],
  unreadCount: 0,
  isLoading: true,
  hasFailed: false,
  refresh: async () => {},
});
