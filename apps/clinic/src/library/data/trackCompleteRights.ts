import type { CommonPowerSyncDatabase } from '@powersync/common';
import {
  isMutatingPermission,
  type Permission,
  type PermissionChecker,
  permissionKey,
} from '@quorvelane/domain/permissions';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createLogger } from '../logging/createLogger';
import { persistedUser$ } from '../storage/persisted';
import { createBuildPermissionRowsQuery } from './createBuildPermissionRowsQuery';

const logger = createLogger('PowerSync');

/**
 * Whether all stages of the download are complete. The engine has a row for each complete stage, with its priority, and
 * replaces them all by one with the greatest number once everything is there.
 */
const IS_COMPLETE = 'select coalesce(min(priority) = 2147483647, 0) as is_complete from ps_sync_state';

const rightIn = (organizationId: string, permission: Permission) => `${organizationId} ${permissionKey(permission)}`;

/** Whether the device has all that the member may read in the clinic. */
export const isClinicComplete = (
  completeRights: readonly string[] | null,
  checker: Pick<PermissionChecker, 'orgId' | 'list'>,
): boolean => {
  if (!completeRights) return true;
  const complete = new Set(completeRights);
  return checker.list().every((right) => isMutatingPermission(right) || complete.has(rightIn(checker.orgId, right)));
};

/**
 * After the user has joined another clinic, or may read more than before, the rows for that come in stages. Until the
 * last is there, what is missing does not mean "none". This remembers the rights for which all rows have come: whoever
 * holds others still waits for some. Null on a device that has nothing yet.
 */
export const trackCompleteRights = (userId: string) => {
  const completeRights$ = persistedUser$<string[] | null>(userId, `${userId}.completeRights`, null);
  let isUpToDate = false;

  const look = async (powersync: CommonPowerSyncDatabase, db: Kysely<ClinicDatabase>) => {
    // The rights are read first: if the download is complete afterwards, it is complete for these rights.
    const rows = await createBuildPermissionRowsQuery(userId)(db).execute();
    const { is_complete: isComplete } = await powersync.get<{ is_complete: number }>(IS_COMPLETE);
    isUpToDate = isComplete === 1;
    if (!isUpToDate) return;
    const rights = rows.flatMap(({ organization_id: id, resource: on, action }) =>
      id && on && action && !isMutatingPermission({ on, action }) ? [rightIn(id, { on, action })] : [],
    );
    rights.sort();
    if (JSON.stringify(completeRights$.peek()) !== JSON.stringify(rights)) completeRights$.set(rights);
  };

  return {
    completeRights$,

    follow(powersync: CommonPowerSyncDatabase, db: Kysely<ClinicDatabase>, signal: AbortSignal) {
      const update = () =>
        void look(powersync, db).catch((error) => signal.aborted || logger.warn('Rights were not read', error));
      powersync.onChange(
        { onChange: update },
        {
          tables: ['resolved_permissions', 'user_organization_associations'],
          signal,
          triggerImmediate: true,
          throttleMs: 0,
        },
      );
      let lastSyncedAt: number | undefined;
      const stop = powersync.registerListener({
        statusChanged: (status) => {
          const syncedAt = status.lastSyncedAt?.getTime();
          if (syncedAt === lastSyncedAt) return;
          lastSyncedAt = syncedAt;
          if (!isUpToDate) update();
        },
      });
      signal.addEventListener('abort', stop, { once: true });
    },
  };
};
