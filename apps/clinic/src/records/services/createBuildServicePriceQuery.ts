import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/**
 * The clinic's price for a service: one row, or none. If two offline devices have both added a price, the older counts.
 */
export const createBuildServicePriceQuery =
  (organizationId: string, serviceId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatment_type_organization_customizations')
      .select(['id', 'amount', 'currency', 'unit'])
      .where('organization_id', '=', organizationId)
      .where('treatment_type_id', '=', serviceId)
      .orderBy('created_at')
      .limit(1);
