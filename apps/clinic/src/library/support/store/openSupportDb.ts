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
 * The helpdesk as this user's. The application's client asks for whoever is signed in at the moment: neither may a
 * message go out in the next one's name, nor an answer to them be shown here.
 */
const clientOf = (userId: string): SupportClient => {
  const assertIsUser = () => {
    if (session$.peek()?.user.id !== userId) throw new SupportUnavailableError();
  };
  const requests = Object.entries(getSupportClient() as unknown as Record<string, Request>);
  const own = requests.map(([name, request]) => {
    const ask: Request = async (...given) => {
      assertIsUser();
      const answer = await request(...given);
      assertIsUser();
      return answer;
    };
    const askTwice: Request = (...given) =>
      ask(...given).catch((error) => {
        // The session had ended, and is forgotten now: there may be a new one.
        if (error instanceof SupportRequestError && error.status === 401) return ask(...given);
        throw error;
      });
    return [name, askTwice];
  });
  return Object.fromEntries(own);
};

const catchUp = ({ refetchTickets, refetchMessages }: SupportDb) =>
  void Promise.all([refetchTickets(), refetchMessages()]).catch((error) =>
    logger.warn('Support catch-up refetch failed', error),
  );

/** Makes a user's store and keeps it up to date until it is closed. Switched off, it loads nothing. */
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
