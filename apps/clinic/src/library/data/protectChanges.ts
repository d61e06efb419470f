import { DAY_MS } from '@quorvelane/domain/durations';
import { protectDatabases } from '#/device/database';
import { persistedDevice$ } from '../storage/persisted';

const ASK_AGAIN_MS = 30 * DAY_MS;

const askedAt$ = persistedDevice$('databasesProtectedAt', 0);

/**
 * Asks the browser for persistent storage. Called once there are unsent changes: the browser may ask the user, who then
 * has something to lose. Where it doesn't, each start asks anyway.
 */
export const protectChanges = async () => {
  if (Date.now() - askedAt$.peek() < ASK_AGAIN_MS) return;
  askedAt$.set(Date.now());
  await protectDatabases();
};
