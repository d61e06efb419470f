/*
 * Builds the query for a single lab by its id. Archived labs are found too, and `archived_at` is
 * selected so that the caller can tell them apart.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

export const createBuildLabDetailsQuery = rememberBuilders(
  (labId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('labs')
      .where('labs.id', '=', labId)
      .limit(1)
      .select([
        'labs.id',
        'labs.organization_id',
        'labs.name',
        'labs.phone_numbers',
        'labs.email',
        'labs.address',
        'labs.notes',
        'labs.archived_at',
      ]),
);
