import { useCallback, useEffect } from 'react';
import { isSupportRealtimeConnected } from '../realtime/supportRealtime';
import type { SupportTicket } from '../rows/supportRows';
import { useSupportDb } from './SupportDbContext';
import { useSupportUnreadCount } from './useSupportUnreadCount';
import { useWatchedRows } from './useWatchedRows';

export type SupportInbox = {
  /** The newest first. */
  tickets: readonly SupportTicket[];
  unreadCount: number;
  isLoading: boolean;
  /** Whether loading failed: an empty list then doesn't mean that there are no conversations. */
  hasFailed: boolean;
  /** Rejects when the helpdesk can't be reached. */
  refresh: () => Promise<void>;
};

export const useSupportInbox = (): SupportInbox => {
  const db = useSupportDb();
  const { rows: tickets, isLoading, hasFailed } = useWatchedRows(db?.tickets);
  const refresh = useCallback(async () => db?.refetchTickets(), [db]);
  // The live connection brings all news by itself.
  useEffect(() => {
    if (!isSupportRealtimeConnected()) void refresh().catch(() => {});
  }, [refresh]);
  return { tickets, unreadCount: useSupportUnreadCount(), isLoading, hasFailed, refresh };
};
