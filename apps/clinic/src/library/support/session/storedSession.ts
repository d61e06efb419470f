import { createLogger } from '#/library/logging/createLogger';
import { KVStorage } from '#/library/storage/KVStorage';

const logger = createLogger('support.session');

export const SESSION_KEY = 'libredeskSession';
export const CONTEXT_KEY = 'libredeskSessionContext';
/** Keys that earlier versions have stored. */
const FORMER_KEYS = ['identity', 'chatwootSession'];

export const sessionStoreOf = (userId: string) => new KVStorage(`${userId}.support`);

/** Removes the session at a sign-out. It has a file of its own because a sign-out loads nothing else of the support. */
export const forgetStoredSession = async (userId: string): Promise<void> => {
  const store = sessionStoreOf(userId);
  try {
    for (const key of [SESSION_KEY, CONTEXT_KEY, ...FORMER_KEYS]) await store.removeItem(key);
  } catch (error) {
    logger.warn('Could not clear the cached support session', error);
  }
};
