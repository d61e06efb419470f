import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/**
 * The open tasks of a clinic in their manual order. Two devices may have given the same key to two tasks: the other
 * columns make all devices show these in the same order.
 */
export const openTasks = (db: Kysely<ClinicDatabase>, organizationId: string) =>
  db
    .selectFrom('todos')
    .where('organization_id', '=', organizationId)
    .where('completed_at', 'is', null)
    .orderBy('order_key')
    .orderBy('updated_at')
    .orderBy('created_at')
    .orderBy('id');
