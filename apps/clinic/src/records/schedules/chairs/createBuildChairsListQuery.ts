import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { nameOrder } from '#/library/data/nameOrder';

/** The chairs of a clinic by name. Without a clinic, those of all clinics on the device. */
export const createBuildChairsListQuery =
  (organizationId: string | null, { includeArchived = false } = {}) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('chairs')
      .select(['id as key', 'id', 'name', 'hex_color', 'archived_at'])
      .$if(organizationId !== null, (query) => query.where('organization_id', '=', organizationId))
      .$if(!includeArchived, (query) => query.where('archived_at', 'is', null))
      .orderBy(nameOrder('name'))
      .orderBy('id');
