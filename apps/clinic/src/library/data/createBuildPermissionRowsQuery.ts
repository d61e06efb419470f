import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from './rememberBuilders';

/**
 * What the server granted a user in each of their clinics, one row a pair; see permissionPayloadFromRows. Pages that lie
 * beneath others have the same rows: they would refuse everything in a clinic that was joined above them.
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
