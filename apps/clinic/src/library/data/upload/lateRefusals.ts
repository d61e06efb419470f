import type { CommonPowerSyncDatabase } from '@powersync/common';
import { makeMutex } from '@quorvelane/domain/makeMutex';
import { createLogger } from '#/library/logging/createLogger';
import { persistedUser$ } from '#/library/storage/persisted';
import type { ApiClient } from './createApiClient';
import { keepLateRefusals } from './refusedChanges';

const logger = createLogger('PowerSync');

/**
 * Changes for a banned clinic wait on the server, which accepts or refuses them only when the ban is lifted. By then
 * they have left the upload queue, so the device asks which of them were refused.
 */
export const makeLateRefusals = (userId: string, getApi: () => Promise<ApiClient>) => {
  const known$ = persistedUser$(userId, 'lateRefusals', { isExpected: false, last: 0 });
  let sendings = 0;
  const inTurn = makeMutex();

  const ask = async (database: CommonPowerSyncDatabase) => {
    while (known$.isExpected.peek()) {
      const clientDbId = await database.getClientId();
      const { sync } = await getApi();
      const sent = sendings;
      const after = known$.last.peek();
      const { refused, isMoreExpected } = await sync.lateRefusals.query({ clientDbId, after });
      await keepLateRefusals(database, refused);
      known$.set({ isExpected: isMoreExpected || sent !== sendings, last: refused.at(-1)?.number ?? after });
      if (refused.length === 0) return;
    }
  };

  return {
    expect: () => {
      sendings += 1;
      known$.isExpected.set(true);
    },
    /** Asks whenever a clinic's own row changes, as when a ban is lifted. Returns the function that ends this. */
    follow: (database: CommonPowerSyncDatabase): (() => void) =>
      database.onChange(
        {
          onChange: () => {
            inTurn(() => ask(database)).catch((error) =>
              logger.warn('What was refused after a ban is not known yet', error),
            );
          },
        },
        { tables: ['organizations'], triggerImmediate: true },
      ),
  };
};
