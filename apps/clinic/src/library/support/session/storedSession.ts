import { createLogger } from '#/library/logging/createLogger';
import { KVStorage } from '#/library/storage/KVStorage';

const logger = createLogger('support.session');

export const SESSION_KEY = 'libredeskSession';
export const CONTEXT_KEY = 'libredeskSessionContext';
/** Left by earlier versions. */
const FORMER_KEYS = ['identity', 'chatwootSession'];

export const sessionStoreOf = (userId: string) => new KVStorage(`${userId}.support`);

/** Whoever signs out leaves no way to their conversations. Signing out needs nothing else of the support: hence this file. */
export const forgetStoredSession = async (userId: string): Promise<void> => {
  const store = sessionStoreOf(userId);
  try {
    for (const key of [SESSION_KEY, CONTEXT_KEY, ...FORMER_KEYS]) await store.removeItem(key);
  } catch (error) {
    logger.warn('Could not clear the cached support session', error);
  }
};
