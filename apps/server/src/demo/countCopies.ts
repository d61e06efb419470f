import { clinicTables } from '../backups/clinicTables.ts';
import { countRows } from '../backups/countRows.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';

/**
 * Counts the rows of made-up backups: as many as the clinic may have had on their day. Once for each database, since it
 * takes seconds in a large one.
 */
export const countCopies = (services: Services, clinicIds: readonly string[], now: Date): void => {
  const { store, rows } = services;
  if (!store.replace('demo_copies', 'counted')) return;
  for (const id of clinicIds) {
    const opened = Date.parse(rows.read('organizations', id)?.created_at ?? '');
    const copies = rows
      .find('backup_records', { organization_id: id, status: 'succeeded' })
      // Real backups were counted when they were made.
      .filter(({ table_count }) => table_count !== clinicTables.length);
    if (copies.length === 0) continue;
    const rowCount = countRows(store.sqlite.name, id);
    store.transaction(() => {
      for (const copy of copies) {
        const share = (Date.parse(copy.created_at ?? '') - opened) / (now.getTime() - opened);
        const row = { ...copy, table_count: clinicTables.length, total_rows: Math.round(rowCount * share) };
        applyChange(services, null, { table: 'backup_records', id: copy.id, row });
      }
    });
  }
};
