/*
 * Builds the queries behind a picker of lab services: one for the services themselves, one for the
 * labs and categories to filter them by. Both start from `usableLabServices`, so the groups
 * offered match the services that can be picked, as long as both get the same `keepLabServiceId`.
 * That id lifts only the archive conditions; the service must still belong to the organization,
 * have an existing lab and pass the filter. The groups are distinct pairs in no set order, with a
 * null category for services without one.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { nameOrder } from '#/library/data/nameOrder';

/**
 * Keeps the services of the given labs or categories. An empty `ids` means no filter at all, not
 * an empty result.
 */
export type LabServiceFilter = { by: 'lab' | 'category'; ids: readonly string[] };

/** The services that are not archived, nor is their lab, and `keepLabServiceId` always. */
const usableLabServices = (db: Kysely<ClinicDatabase>, organizationId: string, keepLabServiceId: string | null) =>
  db
    .selectFrom('lab_services')
    .innerJoin('labs', 'labs.id', 'lab_services.lab_id')
    .where('lab_services.organization_id', '=', organizationId)
    .where((is) =>
      is.or([
        is.and([is('lab_services.archived_at', 'is', null), is('labs.archived_at', 'is', null)]),
        is('lab_services.id', '=', keepLabServiceId ?? ''),
      ]),
    );

/** The services to pick from, grouped by lab. */
export const createBuildLabServiceComboboxQuery =
  (organizationId: string, keepLabServiceId: string | null = null, filter: LabServiceFilter | null = null) =>
  (db: Kysely<ClinicDatabase>) =>
    usableLabServices(db, organizationId, keepLabServiceId)
      .select([
        'lab_services.id as key',
        'lab_services.name as lab_service_name',
        'lab_services.lab_id',
        'labs.name as lab_name',
        'lab_services.default_amount',
        'lab_services.default_currency',
        'lab_services.unit',
      ])
      .$if(Boolean(filter?.ids.length), (query) =>
        query.where(filter?.by === 'lab' ? 'lab_services.lab_id' : 'lab_services.category_id', 'in', filter?.ids ?? []),
      )
      .orderBy(nameOrder('labs.name'))
      .orderBy(nameOrder('lab_services.name'));

/** The labs and categories that those services belong to. */
export const createBuildLabServiceGroupsQuery =
  (organizationId: string, keepLabServiceId: string | null = null) =>
  (db: Kysely<ClinicDatabase>) =>
    usableLabServices(db, organizationId, keepLabServiceId)
      .leftJoin('lab_service_categories', 'lab_service_categories.id', 'lab_services.category_id')
      .select([
        'lab_services.lab_id',
        'labs.name as lab_name',
        'lab_service_categories.id as category_id',
        'lab_service_categories.name as category_name',
      ])
      .distinct();
