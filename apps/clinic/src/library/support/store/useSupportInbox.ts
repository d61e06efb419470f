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
  /** Nothing could be read, so an empty list says nothing. */
  hasFailed: boolean;
  /** Fails when the helpdesk cannot be asked. */
  refresh: () => Promise<void>;
};

export const useSupportInbox = (): SupportInbox => {
  const db = useSupportDb();
  const { rows: tickets, isLoading, hasFailed } = useWatchedRows(db?.tickets);
  const refresh = useCallback(async () => db?.refetchTickets(), [db]);
  // Over the live connection all news comes by itself.
  useEffect(() => {
    if (!isSupportRealtimeConnected()) void refresh().catch(() => {});
  }, [refresh]);
  return { tickets, unreadCount: useSupportUnreadCount(), isLoading, hasFailed, refresh };
};
