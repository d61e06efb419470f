import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { nameOrder } from '#/library/data/nameOrder';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/** The labs that a clinic works with now. */
export const createBuildTransactionsLabsListQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('labs')
      .where('labs.archived_at', 'is', null)
      .where('labs.organization_id', '=', organizationId)
      .orderBy(nameOrder('labs.name'))
      .select(['labs.id', 'labs.name']),
);
