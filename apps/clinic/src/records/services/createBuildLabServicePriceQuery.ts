import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** A lab service's price: one row, or none. */
export const createBuildLabServicePriceQuery = (labServiceId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('lab_services')
    .select(['id', 'default_amount as amount', 'default_currency as currency', 'unit'])
    .where('id', '=', labServiceId);
