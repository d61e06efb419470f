import type { Observable } from '@legendapp/state';
import type { CommonPowerSyncDatabase } from '@powersync/common';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createLogger } from '../logging/createLogger';
import { persistedUser$ } from '../storage/persisted';
import { createBuildPermissionRowsQuery } from './createBuildPermissionRowsQuery';

const logger = createLogger('PowerSync');

/**
 * The engine notes each stage that it has put in its place by its number, and forgets them all with the last one, whose
 * number is the greatest there is.
 */
const IS_COMPLETE = 'select coalesce(min(priority) = 2147483647, 0) as is_complete from ps_sync_state';

const setIfChanged = (list$: Observable<string[] | null>, list: string[]) => {
  if (JSON.stringify(list$.peek()) !== JSON.stringify(list)) list$.set(list);
};

/**
 * Clinics of which the device does not have all that the user may read: after joining one, and after a new right, the
 * rows come in stages. Until the last is there, what is missing does not mean "none". All of it is remembered, so that a
 * start without a network knows it too.
 */
export const trackIncompleteClinics = (userId: string) => {
  /** The rights for which all rows have come, as "<clinic> patients.view"; null on a new device. */
  const completeRights$ = persistedUser$<string[] | null>(userId, `${userId}.completeRights`, null);
  const incompleteClinicIds$ = persistedUser$<string[]>(userId, `${userId}.incompleteClinicIds`, []);

  const look = async (powersync: CommonPowerSyncDatabase, db: Kysely<ClinicDatabase>) => {
    // In this order: what was complete after the rights were read holds for them.
    const rows = await createBuildPermissionRowsQuery(userId)(db).execute();
    const { is_complete: isComplete } = await powersync.get<{ is_complete: number }>(IS_COMPLETE);
    const clinicOf = new Map(
      rows.flatMap(({ organization_id: id, resource, action }) => (id ? [[`${id} ${resource}.${action}`, id]] : [])),
    );
    const complete = completeRights$.peek();
    if (isComplete) {
      setIfChanged(completeRights$, [...clinicOf.keys()].sort());
      setIfChanged(incompleteClinicIds$, []);
    } else if (complete) {
      const fresh = [...clinicOf].filter(([right]) => !complete.includes(right)).map(([, id]) => id);
      setIfChanged(incompleteClinicIds$, [...new Set(fresh)].sort());
    }
  };

  return {
    incompleteClinicIds$,

    follow(powersync: CommonPowerSyncDatabase, db: Kysely<ClinicDatabase>, signal: AbortSignal) {
      const update = () =>
        void look(powersync, db).catch((error) => signal.aborted || logger.warn('Rights were not read', error));
      const tables = ['resolved_permissions', 'user_organization_associations'];
      powersync.onChange({ onChange: update }, { tables, signal, triggerImmediate: true });
      let lastSyncedAt = powersync.currentStatus.lastSyncedAt?.getTime();
      const stop = powersync.registerListener({
        statusChanged: (status) => {
          const syncedAt = status.lastSyncedAt?.getTime();
          if (syncedAt === lastSyncedAt) return;
          lastSyncedAt = syncedAt;
          // Without anything to wait for, only a change of rights can matter.
          if (!completeRights$.peek() || incompleteClinicIds$.peek().length > 0) update();
        },
      });
      signal.addEventListener('abort', stop, { once: true });
    },

    reset() {
      completeRights$.set(null);
      incompleteClinicIds$.set([]);
    },
  };
};
