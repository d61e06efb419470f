import { protectDatabases } from '../../device/database';
import { persistedDevice$ } from '../storage/persisted';

const ASK_AGAIN_MS = 30 * 86_400_000;

const askedAt$ = persistedDevice$('databasesProtectedAt', 0);

/** For the moment when changes wait on this device: whoever is asked then has something to lose. */
export const protectChanges = async () => {
  if (Date.now() - askedAt$.peek() < ASK_AGAIN_MS) return;
  askedAt$.set(Date.now());
  await protectDatabases();
};
