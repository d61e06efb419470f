import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** How the rights of a clinic's members differ from those of their roles. */
export const createBuildOrganizationPermissionOverridesQuery =
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('permission_overrides')
      .select(['organization_id', 'user_id', 'action', 'on', 'effect'])
      .where('organization_id', '=', organizationId)
      // Where they are listed, permissions on the same resource stand together.
      .orderBy('on')
      .orderBy('action');
