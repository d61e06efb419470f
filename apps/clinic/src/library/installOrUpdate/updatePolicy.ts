import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { identity } from '#/device/identity';
import { settleWithin } from '#/utils/settleWithin';
import { trpc } from '../api/trpc';
import { createLogger } from '../logging/createLogger';
import { persistedDevice$ } from '../storage/persisted';

const POLICY_TIMEOUT_MS = 8_000;

/** Returning to the application starts a new check only after this time. */
export const RECHECK_INTERVAL_MS = 4 * HOUR_MS;

const logger = createLogger('updatePolicy');

/** The server's last answer, and the bundle that it is about: it doesn't hold for a newer one. */
export const updatePolicy$ = persistedDevice$<{ bundleId: string; policy: UpdatePolicy } | null>('updatePolicy', null);

export const currentUpdatePolicy = (): UpdatePolicy | null => {
  const saved = updatePolicy$.peek();
  return saved?.bundleId === identity.bundle ? saved.policy : null;
};

/** Asks the server how urgently this copy needs an update. Without an answer, its last one holds. */
export const refreshUpdatePolicy = async (
  channel: string,
): Promise<{ policy: UpdatePolicy | null; fresh: boolean }> => {
  try {
    const asked = trpc.appUpdates.policy.query(channel ? { channel } : undefined);
    const policy = await settleWithin(asked, POLICY_TIMEOUT_MS, () => new Error('update policy timed out'));
    updatePolicy$.set({ bundleId: identity.bundle, policy });
    return { policy, fresh: true };
  } catch (error) {
    logger.warn('could not refresh the update policy; using the saved one', error);
    return { policy: currentUpdatePolicy(), fresh: false };
  }
};
