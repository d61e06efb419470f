import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { trpc } from '#/library/api/trpc';
import { createLogger } from '#/library/logging/createLogger';
import { session$ } from '#/library/session/state';
import { isUsableCachedSession, type SupportSession } from './sessionGuard';
import { CONTEXT_KEY, forgetStoredSession, SESSION_KEY, sessionStoreOf } from './storedSession';

export type { SupportSession };

/*
 * The user's session at the helpdesk. It is stored on the device, and renewed in the background when the clinic changes
 * or half a day has passed. Clearing it starts a new `generation`: requests of former ones are discarded when they end.
 */

const MAX_AGE_MS = 12 * HOUR_MS;
const PAUSE_AFTER_FAILED_RENEWAL_MS = 10 * MINUTE_MS;
const FIRST_RETRY_MS = 30_000;
const LONGEST_RETRY_MS = 10 * MINUTE_MS;

const logger = createLogger('support.session');

/** The clinic for which a session was made, and when. */
type SessionContext = { organizationId: string | null; mintedAt: number };
type Minted = { session: SupportSession; context: SessionContext | null };

/** The open clinic; null for none, undefined while that is unknown. */
let selectedClinic: string | null | undefined;
let generation = 0;
let loaded: (Minted & { userId: string }) | undefined;
let isRenewing = false;
let renewalPausedUntil = 0;
let loading: { userId: string; promise: Promise<SupportSession | null> } | undefined;
let failure: { userId: string; retryAt: number; delayMs: number } | undefined;

const readCached = async (userId: string): Promise<SupportSession | null> => {
  try {
    const text = await sessionStoreOf(userId).getItem(SESSION_KEY);
    if (!text) return null;
    const session: unknown = JSON.parse(text);
    if (isUsableCachedSession(session, userId)) return session;
    logger.warn('Discarding an unusable cached support session');
  } catch (error) {
    logger.warn('Could not read cached support session', error);
  }
  return null;
};

const readCachedContext = async (userId: string): Promise<SessionContext | null> => {
  try {
    const context = JSON.parse((await sessionStoreOf(userId).getItem(CONTEXT_KEY)) ?? 'null');
    if (typeof context?.mintedAt !== 'number') return null;
    const { organizationId, mintedAt } = context;
    return { organizationId: typeof organizationId === 'string' ? organizationId : null, mintedAt };
  } catch {
    return null;
  }
};

const mint = async (userId: string, begunIn: number): Promise<Minted | null> => {
  try {
    const organizationId = selectedClinic || null;
    const session = await trpc.support.session.query(organizationId ? { organizationId } : undefined);
    if (generation !== begunIn) return null;
    if (!isUsableCachedSession(session, userId)) {
      logger.error('Server returned a support session for a different user; refusing it');
      return null;
    }
    const context = { organizationId, mintedAt: Date.now() };
    const store = sessionStoreOf(userId);
    await store.setItem(SESSION_KEY, JSON.stringify(session));
    await store.setItem(CONTEXT_KEY, JSON.stringify(context));
    return { session, context };
  } catch (error) {
    logger.log('Could not mint a support session', error);
    return null;
  }
};

const isStale = (context: SessionContext | null) => {
  if (selectedClinic === undefined) return false;
  if (!context) return true;
  return context.organizationId !== (selectedClinic || null) || Date.now() - context.mintedAt > MAX_AGE_MS;
};

const refreshContextIfStale = (): void => {
  if (!loaded || isRenewing || Date.now() < renewalPausedUntil || !isStale(loaded.context)) return;
  const begunIn = generation;
  const { userId } = loaded;
  isRenewing = true;
  void mint(userId, begunIn).then((minted) => {
    isRenewing = false;
    if (generation === begunIn && loaded?.userId === userId) {
      if (minted) loaded = { userId, ...minted };
      else renewalPausedUntil = Date.now() + PAUSE_AFTER_FAILED_RENEWAL_MS;
    }
    // The clinic may have changed during the renewal.
    refreshContextIfStale();
  });
};

const load = async (userId: string): Promise<SupportSession | null> => {
  const begunIn = generation;
  const session = await readCached(userId);
  const found = session ? { session, context: await readCachedContext(userId) } : await mint(userId, begunIn);
  if (generation !== begunIn) return null;
  if (found) {
    loaded = { userId, ...found };
    failure = undefined;
    refreshContextIfStale();
    return found.session;
  }
  const lastDelayMs = failure?.userId === userId ? failure.delayMs : undefined;
  const delayMs = lastDelayMs ? Math.min(lastDelayMs * 2, LONGEST_RETRY_MS) : FIRST_RETRY_MS;
  failure = { userId, retryAt: Date.now() + delayMs, delayMs };
  return null;
};

/** The user's session; null while the server gives none. */
export const loadSupportSession = async (userId: string): Promise<SupportSession | null> => {
  if (loaded?.userId === userId) {
    refreshContextIfStale();
    return loaded.session;
  }
  if (loading?.userId === userId) return loading.promise;
  if (failure?.userId === userId && Date.now() < failure.retryAt) return null;
  const promise = load(userId).finally(() => {
    if (loading?.promise === promise) loading = undefined;
  });
  loading = { userId, promise };
  return promise;
};

/** Sets the open clinic; null for none, undefined where it is unknown. */
export const setSupportOrganizationId = (organizationId: string | null | undefined): void => {
  selectedClinic = organizationId;
  refreshContextIfStale();
};

/** Forgets this user's session; by default the loaded one. */
export const clearSupportSession = async (userId = loaded?.userId): Promise<void> => {
  generation += 1;
  loaded = undefined;
  loading = undefined;
  failure = undefined;
  renewalPausedUntil = 0;
  if (userId) await forgetStoredSession(userId);
};

/** Forgets a session that the helpdesk refused, unless it has already been replaced by a new one. */
export const endSupportSession = async ({ userId, sessionToken }: SupportSession): Promise<void> => {
  if (loaded?.session.sessionToken === sessionToken) await clearSupportSession(userId);
};

const signedInUserId = () => session$.peek()?.user.id;

export const getSupportSession = async (): Promise<SupportSession | null> => {
  const userId = signedInUserId();
  return userId ? loadSupportSession(userId) : null;
};

export const isSupportConfigured = () => signedInUserId() !== undefined;
