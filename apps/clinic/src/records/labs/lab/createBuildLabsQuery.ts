/*
 * Builds the query for a clinic's list of labs. It sorts first by whether `archived_at` is set,
 * where false comes before true, and then by name within each group.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { nameOrder } from '#/library/data/nameOrder';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/** All labs of the clinic, archived ones last. */
export const createBuildLabsQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('labs')
      .where('organization_id', '=', organizationId)
      .select(['id', 'name', 'phone_numbers', 'email', 'archived_at'])
      .orderBy((is) => is('archived_at', 'is not', null))
      .orderBy(nameOrder('name')),
);

/**
 * Derived from the query, so the type follows its selected columns.
 */
export type LabRow = RowOf<typeof createBuildLabsQuery>;
