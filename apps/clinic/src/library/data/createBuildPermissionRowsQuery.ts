import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from './rememberBuilders';

/**
 * A user's permissions, one row for each clinic and permission; see permissionPayloadFromRows. All pages share the rows
 * (`rememberBuilders`). A covered page with rows of its own would refuse everything in a clinic that was joined
 * meanwhile.
 */
export const createBuildPermissionRowsQuery = rememberBuilders(
  (userId: string | null | undefined) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('user_organization_associations as uoa')
      .leftJoin('resolved_permissions as rp', (join) =>
        join.onRef('rp.organization_id', '=', 'uoa.organization_id').onRef('rp.user_id', '=', 'uoa.user_id'),
      )
      .leftJoin('organizations as o', 'o.id', 'uoa.organization_id')
      .select([
        'uoa.organization_id as organization_id',
        'uoa.id as uoa_id',
        'uoa.roles as roles',
        'o.deletion_scheduled_for as deletion_scheduled_for',
        'rp.resource as resource',
        'rp.action as action',
      ])
      .where('uoa.user_id', '=', userId ?? '__no_user__')
      .where('uoa.disabled_at', 'is', null),
);
