import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/**
 * What is still to do in a clinic, as people put it in order. Two devices may have given one place to two tasks: all
 * show these alike.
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
