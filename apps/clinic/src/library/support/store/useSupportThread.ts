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

/** The interval at which answers are marked as read until the helpdesk has accepted that. */
const MARK_AGAIN_AFTER_MS = 30_000;

type Options = {
  /** Called when the first message of this thread has begun a conversation. */
  onTicketCreated?: (ticketId: string) => void;
};

export type SupportThread = {
  /** Confirmed, pending and failed messages, the oldest first. */
  messages: readonly SupportMessage[];
  status: SupportTicket['status'] | null;
  isLoading: boolean;
  /** Whether loading failed: an empty thread then doesn't mean that there are no messages. */
  hasFailed: boolean;
  /** False until the store is loaded, since nothing would keep a message that is sent before. */
  canSend: boolean;
  /** Resolves when the message is sent or has failed. */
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
    // Only a new thread follows a conversation that begins: one that is already open must stay.
    if (ticketId !== null) return begun$.set('');
    return db?.setOnTicketCreated((id) => {
      begun$.set(id);
      latest.current?.(id);
    });
  }, [db, ticketId, begun$]);

  // Answers count as read only while this screen is in front.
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
    // A conversation that hasn't begun has nothing to load.
    hasFailed: hasFailed && key !== '',
    canSend: db !== null,
    send,
    retry,
    discard,
  };
};
