import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/** The wallets that a clinic made, archived ones included, in the order of its lists. */
export const createBuildWalletsQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('wallets')
      .where('organization_id', '=', organizationId)
      .select(['id', 'name', 'currency', 'kind', 'sort_order', 'archived_at', 'created_at'])
      .orderBy('sort_order')
      .orderBy('created_at')
      .orderBy('id'),
);
