import { createLogger } from '#/library/logging/createLogger';
import { session$ } from '#/library/session/state';
import { queryClient } from '#/library/signedIn/queryClient';
import { persistedUser$ } from '#/library/storage/persisted';
import { UNSENT_SUPPORT_MESSAGES } from '#/library/storage/userMemory';
import type { SupportClient } from '../client/createSupportClient';
import { getSupportClient } from '../client/getSupportClient';
import { SupportRequestError, SupportUnavailableError } from '../client/SupportError';
import { registerSupportRealtime } from '../realtime/supportRealtime';
import { createSupportDb, type SupportDb } from './createSupportDb';
import type { UnsentMessage } from './localMessages';
import { supportUnreadCount$ } from './unreadCount';

const logger = createLogger('support.db');

type Request = (...given: unknown[]) => Promise<unknown>;

/**
 * A client of the helpdesk for this user only. The application's own acts for whoever is signed in at the moment: a
 * message must not be sent in the next user's name, nor an answer to them be shown here.
 */
const clientOf = (userId: string): SupportClient => {
  const assertIsUser = () => {
    if (session$.peek()?.user.id !== userId) throw new SupportUnavailableError();
  };
  const requests = Object.entries(getSupportClient() as unknown as Record<string, Request>);
  const own = requests.map(([name, request]) => {
    const call: Request = async (...given) => {
      assertIsUser();
      const answer = await request(...given);
      assertIsUser();
      return answer;
    };
    const callWithRetry: Request = (...given) =>
      call(...given).catch((error) => {
        // The session had expired, and is forgotten now: the second call gets a new one.
        if (error instanceof SupportRequestError && error.status === 401) return call(...given);
        throw error;
      });
    return [name, callWithRetry];
  });
  return Object.fromEntries(own);
};

const catchUp = ({ refetchTickets, refetchMessages }: SupportDb) =>
  void Promise.all([refetchTickets(), refetchMessages()]).catch((error) =>
    logger.warn('Support catch-up refetch failed', error),
  );

/** Opens a user's store and keeps it up to date until it is closed. It loads nothing unless it is `enabled`. */
export const openSupportDb = (userId: string, enabled: boolean): { db: SupportDb; close: () => void } => {
  const db = createSupportDb({
    queryClient,
    client: clientOf(userId),
    enabled,
    unsent$: persistedUser$<UnsentMessage[]>(userId, UNSENT_SUPPORT_MESSAGES, []),
    onDroppedRow: (detail) => logger.warn(`Dropped an unreadable support row — ${detail}`),
    onError: (what, error) => logger.warn(`Support realtime — ${what}`, error),
  });
  if (!enabled) return { db, close: db.close };
  const countUnread = () =>
    supportUnreadCount$.set(db.tickets.get().rows.reduce((sum, { unread_count }) => sum + unread_count, 0));
  const stopCounting = db.tickets.subscribe(countUnread);
  registerSupportRealtime({ onEvent: db.applyEvent, onConnected: () => catchUp(db) });
  return {
    db,
    close: () => {
      registerSupportRealtime(null);
      stopCounting();
      supportUnreadCount$.set(0);
      db.close();
    },
  };
};
