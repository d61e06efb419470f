import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** What an operator of the service may do, one row a pair; nobody else has any. */
export const createBuildPlatformPermissionRowsQuery =
  (userId: string | null | undefined) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('resolved_platform_permissions as rpp')
      .select(['rpp.resource as resource', 'rpp.action as action'])
      .where('rpp.user_id', '=', userId ?? '__no_user__');
