import { createLogger } from '#/library/logging/createLogger';
import { pause } from '#/utils/pause';

const DELAYS_MS = [150, 400, 900];

const logger = createLogger('Background Task/Widget');

const isLocked = (error: unknown) =>
  String(error instanceof Error ? error.message : error).includes('database is locked');

/** Retries while the database is locked: sync writes in long transactions, during which nobody can read. */
export const retryOnLock = async <T>(work: () => Promise<T>, delays: readonly number[] = DELAYS_MS): Promise<T> => {
  try {
    return await work();
  } catch (error) {
    const [delay, ...later] = delays;
    if (delay === undefined || !isLocked(error)) throw error;
    logger.log(`local DB locked, retrying in ${delay}ms`);
    await pause(delay);
    return retryOnLock(work, later);
  }
};
