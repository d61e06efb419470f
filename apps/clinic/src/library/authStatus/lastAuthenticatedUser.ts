import { createLogger } from '../logging/createLogger';
import { lastAuthenticatedUserId$, sessionExpired$, userId$ } from '../session/state';
import { KVStorage } from '../storage/KVStorage';

const KEY = 'lastAuthenticatedUserId';

const logger = createLogger('authStatus');
const storage = new KVStorage('authStatus');

const store = async (id: string | null) => {
  try {
    await (id ? storage.setItem(KEY, id) : storage.removeItem(KEY));
  } catch {
    // Only a start without a session needs the stored id, and then the user signs in anyway.
  }
};

/** Remembers, also over restarts, the user whose data stays open when their session expires. */
export const rememberLastAuthenticatedUser = async () => {
  lastAuthenticatedUserId$.onChange(({ value }) => void store(value));
  const take = (id: string | null) => {
    if (id) lastAuthenticatedUserId$.set(id);
  };
  take(userId$.peek());
  userId$.onChange(({ value }) => take(value));

  const stored = await storage.getItem(KEY);
  if (!lastAuthenticatedUserId$.peek()) take(stored);
};

export const clearAuthStatusOnExplicitSignOut = () => {
  logger.log('clearing auth status (explicit sign-out)');
  lastAuthenticatedUserId$.set(null);
  sessionExpired$.set(false);
};
