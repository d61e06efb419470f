import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useIsFocused } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import type { SupportMessage, SupportTicket } from '../rows/supportRows';
import type { Sent } from './createSender';
import { oldestFirst, type SupportDb } from './createSupportDb';
import { draftMessage, newLocalMessageId } from './localMessages';
import { useSupportDb } from './SupportDbContext';
import { useUnsentMessages } from './useUnsentMessages';
import { useWatchedRows } from './useWatchedRows';

const logger = createLogger('support.thread');

/** When the helpdesk refuses to note that answers were read. */
const MARK_AGAIN_AFTER_MS = 30_000;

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
  /** False until the store is there: whoever leaves meanwhile takes along what nobody keeps yet. */
  canSend: boolean;
  /** Ends when it is sent or has failed. */
  send: (text: string) => Promise<void>;
  retry: (messageId: string) => Promise<void>;
  discard: (messageId: string) => void;
};

/** One conversation; `ticketId` is null for one that has not begun. */
export const useSupportThread = (ticketId: string | null, { onTicketCreated }: Options = {}): SupportThread => {
  const db = useSupportDb();
  const { trackEvent } = useTracking();
  const isFocused = useIsFocused();
  // The conversation that began here: the screen stays in it until its address says so, too.
  const [begun$] = useState(() => observable(''));
  const begun = useValue(begun$);
  const key = ticketId ?? begun;
  const { rows, isLoading, hasFailed } = useWatchedRows(useMemo(() => db?.watchMessages(key), [db, key]));
  const ticket = useWatchedRows(db?.tickets).rows.find(({ id }) => id === key);
  const unsent = useUnsentMessages();
  const messages = useMemo(() => {
    const own = unsent.filter(({ ticket_id }) => ticket_id === key);
    return own.length > 0 ? [...rows, ...own].sort(oldestFirst) : rows;
  }, [rows, unsent, key]);

  const latest = useRef(onTicketCreated);
  useEffect(() => {
    latest.current = onTicketCreated;
  });
  useEffect(() => {
    // Only where a conversation can begin: another one that is open must not give way to it.
    if (ticketId !== null) return begun$.set('');
    return db?.setOnTicketCreated((id) => {
      begun$.set(id);
      latest.current?.(id);
    });
  }, [db, ticketId, begun$]);

  // Seen is what is on screen: this one may lie beneath another.
  const unread = isFocused ? (ticket?.unread_count ?? 0) : 0;
  useEffect(() => {
    if (!db || unread === 0) return;
    const mark = () => void db.markRead(key).catch(() => {});
    mark();
    const timer = setInterval(mark, MARK_AGAIN_AFTER_MS);
    return () => clearInterval(timer);
  }, [db, key, unread]);

  const deliver = useCallback(
    async (begin: (opened: SupportDb) => Promise<Sent | undefined>) => {
      try {
        const sent = db && (await begin(db));
        if (sent) trackEvent('support:message_sent', sent);
      } catch (error) {
        logger.warn('Could not send the support message', error);
      }
    },
    [db, trackEvent],
  );
  const send = useCallback(
    async (text: string) => {
      if (!text.trim()) return;
      const draft = draftMessage({ id: newLocalMessageId(), ticketId: key, content: text });
      await deliver((opened) => opened.send(draft));
    },
    [key, deliver],
  );
  const retry = useCallback((id: string) => deliver((opened) => opened.retry(id)), [deliver]);
  const discard = useCallback((id: string) => db?.discard(id), [db]);

  return {
    messages,
    status: ticket?.status ?? null,
    isLoading,
    // There is nothing to read where nothing has begun.
    hasFailed: hasFailed && key !== '',
    canSend: db !== null,
    send,
    retry,
    discard,
  };
};
