/*
 * Builds the query that lists a lab's services with their categories. The first sort key is 0 for
 * services in use and 1 for archived ones, which puts the archived last. Services in use all have
 * a null `archived_at`, so the second key leaves them tied and they follow by category name and
 * then by their own.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { nameOrder } from '#/library/data/nameOrder';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/** All services of a lab, archived ones last, in the order in which they were archived. */
export const createBuildLabServicesQuery = rememberBuilders(
  (labId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('lab_services')
      .leftJoin('lab_service_categories', 'lab_service_categories.id', 'lab_services.category_id')
      .where('lab_services.lab_id', '=', labId)
      .select([
        'lab_services.id as lab_service_id',
        'lab_services.name',
        'lab_services.description',
        'lab_services.default_amount',
        'lab_services.default_currency',
        'lab_services.unit',
        'lab_services.archived_at',
        'lab_service_categories.id as category_id',
        'lab_service_categories.name as category_name',
      ])
      .orderBy(sql`lab_services.archived_at is not null`)
      .orderBy('lab_services.archived_at')
      .orderBy(nameOrder('lab_service_categories.name'))
      .orderBy(nameOrder('lab_services.name')),
);

/**
 * The category columns are null for a service without a category, because of the left join.
 */
export type LabServiceRow = RowOf<typeof createBuildLabServicesQuery>;
