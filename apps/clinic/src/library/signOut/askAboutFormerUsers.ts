import { trpc } from '../api/trpc';
import { makeDataSystem } from '../data/system';
import { completeServer$, usersOfEarlierServers } from '../data/usersOnDevice';
import { createLogger } from '../logging/createLogger';
import { withDeadline } from '../session/deadlines';
import { persistedUser$ } from '../storage/persisted';
import { FORMER_STARTS } from '../storage/userMemory';

/** Short, since signing out waits for it. Whoever is left is asked about the next time. */
const ASKING_LIMIT_MS = 5000;

const logger = createLogger('SignOut');

const isOnServer = async (userId: string) => {
  // Those who left before the application was updated have none in their database.
  const [start] = persistedUser$<string[]>(userId, FORMER_STARTS, []).peek();
  if (!start) return false;
  const system = makeDataSystem(userId);
  try {
    await system.open();
    // What was sent, but has not come back by the sync yet, has no operation by which one could ask.
    const reading = system.powersync?.getOptional<{ lastOperation: number }>(
      `SELECT (SELECT coalesce(max(last_op), 0) FROM ps_buckets WHERE name <> '$local') AS lastOperation
       WHERE NOT EXISTS (SELECT 1 FROM ps_updated_rows)`,
    );
    // From a damaged database nobody can tell; the others are asked about all the same.
    const received = await reading?.catch(() => null);
    return received ? await trpc.sync.hasAll.query({ start, ...received }) : false;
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
