import { clinicOf } from '@quorvelane/domain/clinicOf';
import { syncedTableNames } from '@quorvelane/domain/tables';
import { auditLog } from '../../audit/auditLog.ts';
import type { Services } from '../../services.ts';
import { syncLogOf } from '../../store/syncLog.ts';

/** Deletes a clinic with all that belongs to it, its history included. */
export const deleteClinic = ({ rows, store }: Pick<Services, 'rows' | 'store'>, organizationId: string): void =>
  store.transaction(() => {
    // Found before the first is gone: many belong to the clinic only through others.
    const own = syncedTableNames.flatMap((table) =>
      rows
        .find(table, {})
        .filter((row) => clinicOf(rows.read, table, row) === organizationId)
        .map(({ id }) => ({ table, id })),
    );
    for (const { table, id } of own) rows.remove(table, id);
    syncLogOf(store).forget(organizationId);
    auditLog(store).forget(organizationId);
  });
