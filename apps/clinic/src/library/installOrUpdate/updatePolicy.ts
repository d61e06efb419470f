import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { identity } from '#/device/identity';
import { settleWithin } from '#/utils/settleWithin';
import { trpc } from '../api/trpc';
import { createLogger } from '../logging/createLogger';
import { persistedDevice$ } from '../storage/persisted';

const POLICY_TIMEOUT_MS = 8_000;

/** Whoever comes back sooner starts no new check. */
export const RECHECK_INTERVAL_MS = 14_400_000;

const logger = createLogger('updatePolicy');

/** With the bundle that asked: what was said of an older one is no news of this one. */
export const updatePolicy$ = persistedDevice$<{ bundleId: string; policy: UpdatePolicy } | null>('updatePolicy', null);

export const currentUpdatePolicy = (): UpdatePolicy | null => {
  const saved = updatePolicy$.peek();
  return saved?.bundleId === identity.bundle ? saved.policy : null;
};

/** What the server thinks of this copy; what it thought last where it doesn't answer. */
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
