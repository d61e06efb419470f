import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '../data/rememberBuilders';

type Db = Kysely<ClinicDatabase>;

/**
 * The clinics that a user works in, in an order that changes of a row don't disturb. All that ask have the same rows: a
 * covered page that didn't know a new clinic yet would go back to the one before.
 */
export const createBuildOrganizationsQuery = rememberBuilders(
  (userId: string) => (db: Db) =>
    db
      .selectFrom('user_organization_associations')
      .leftJoin('organizations', 'organizations.id', 'user_organization_associations.organization_id')
      .select([
        'user_organization_associations.roles as roles',
        'organizations.id as organization_id',
        'organizations.name as organization_name',
        'organizations.simulation as organization_simulation',
        'organizations.deletion_scheduled_for as organization_deletion_scheduled_for',
        'organizations.banned_at as organization_banned_at',
      ])
      .where('user_organization_associations.user_id', '=', userId)
      .where('user_organization_associations.disabled_at', 'is', null)
      .orderBy('user_organization_associations.created_at')
      .orderBy('user_organization_associations.id'),
);

export const createBuildProfileQuery = rememberBuilders(
  (userId: string) => (db: Db) => db.selectFrom('user_profiles').selectAll().where('user_id', '=', userId).limit(1),
);

export const createBuildUserPreferencesQuery = (userId: string) => (db: Db) =>
  db.selectFrom('user_preferences').select('onboarding_completed').where('user_id', '=', userId).limit(1);

export const createBuildBanQuery = (userId: string) => (db: Db) =>
  db.selectFrom('user_bans').where('user_id', '=', userId).select('id').limit(1);

/** All members of a clinic, disabled ones included, with their names. */
export const createBuildOrganizationMembersQuery = rememberBuilders(
  (organizationId: string) => (db: Db) =>
    db
      .selectFrom('user_organization_associations')
      .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
      .selectAll('user_organization_associations')
      .select([
        'user_profiles.first_name as first_name',
        'user_profiles.last_name as last_name',
        'user_profiles.id as profile_id',
      ])
      .where('user_organization_associations.organization_id', '=', organizationId)
      .orderBy('user_organization_associations.id', 'desc'),
);

/** The id under which a clinic's rows name this user, or null. */
export const getCurrentMemberId = async (
  db: Db,
  { userId, organizationId }: { userId: string; organizationId: string },
) => {
  const member = await db
    .selectFrom('user_organization_associations')
    .select('id')
    .where('user_id', '=', userId)
    .where('organization_id', '=', organizationId)
    .limit(1)
    .executeTakeFirst();
  return member?.id ?? null;
};
