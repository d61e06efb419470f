/*
 * Builds the query for one member's names and ids, looked up by the id of the membership and not
 * of the user. The left join keeps the member when there is no profile; the names and `user_id`,
 * which is read from the profile, are then null.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

export const createBuildMemberDetailsQuery = rememberBuilders(
  (memberId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('user_organization_associations')
      .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
      .where('user_organization_associations.id', '=', memberId)
      .limit(1)
      .select([
        'user_organization_associations.id',
        'user_organization_associations.organization_id',
        'user_profiles.first_name',
        'user_profiles.last_name',
        'user_profiles.user_id',
      ]),
);
