import { trpc } from '../api/trpc';
import { makeDataSystem } from '../data/system';
import { completeServer$, usersOfEarlierServers } from '../data/usersOnDevice';
import { createLogger } from '../logging/createLogger';
import { withDeadline } from '../session/deadlines';

/** Short, since signing out waits for it. Whoever is left is asked about the next time. */
const ASKING_LIMIT_MS = 5000;

const logger = createLogger('SignOut');

const isOnServer = async (userId: string) => {
  const system = makeDataSystem(userId);
  try {
    await system.open();
    // What was sent, but has not come back by the sync yet, has no operation by which one could ask.
    const kept = await system.powersync?.getOptional<{ start: string; lastOperation: number }>(
      `SELECT id AS start, (SELECT coalesce(max(last_op), 0) FROM ps_buckets WHERE name <> '$local') AS lastOperation
       FROM met_starts WHERE NOT EXISTS (SELECT 1 FROM ps_updated_rows) ORDER BY number DESC LIMIT 1`,
    );
    return kept ? await trpc.sync.hasAll.query(kept) : false;
  } finally {
    await system.close();
  }
};

/**
 * Finds out whether this run of the server has all that former users have left here. They met an earlier one, and it may
 * have been restored since; but after a mere restart, their data must not stay for ever. Somebody must be signed in.
 */
export const askAboutFormerUsers = async (server: string): Promise<void> => {
  const giveUpAt = Date.now() + ASKING_LIMIT_MS;
  const ask = async () => {
    for (const userId of usersOfEarlierServers(server)) {
      if (Date.now() < giveUpAt && (await isOnServer(userId))) completeServer$(userId).set(server);
    }
  };
  await withDeadline(ask(), ASKING_LIMIT_MS, 'The question about former users').catch((error) =>
    logger.warn('The data of former users stays here', error),
  );
};
