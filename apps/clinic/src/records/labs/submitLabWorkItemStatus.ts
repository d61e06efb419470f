/*
 * Writes the new status of a lab work item in one update, along with the matching time column if
 * the status has one.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { LabWorkStatus } from './labWorkStatus';

/**
 * A status without an entry here is stored without a time of its own.
 */
const TIMESTAMPS = {
  sent_to_lab: 'sent_to_lab_at',
  received_by_lab: 'received_by_lab_at',
  completed: 'completed_at',
} as const satisfies { [Status in LabWorkStatus]?: `${Status}_at` };

/** Changes the status of lab work, and stores when it first had that status. */
export const submitLabWorkItemStatus = async (
  db: Kysely<ClinicDatabase>,
  { labWorkItemId, status }: { labWorkItemId: string; status: LabWorkStatus },
): Promise<void> => {
  const now = new Date().toISOString();
  const timestamp = status in TIMESTAMPS ? TIMESTAMPS[status as keyof typeof TIMESTAMPS] : undefined;
  // If work was sent at 9:00 and is marked as sent again at 11:00, coalesce keeps 9:00.
  await db
    .updateTable('lab_work_items')
    .set({
      status,
      updated_at: now,
      ...(timestamp && { [timestamp]: sql`coalesce(${sql.ref(timestamp)}, ${now})` }),
    })
    .where('id', '=', labWorkItemId)
    .execute();
};
