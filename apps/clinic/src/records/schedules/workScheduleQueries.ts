import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { onlyWhileFollowed } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';

type Db = Kysely<ClinicDatabase>;

/** The clinic's weekly hours. No old result is kept: right after they were set, the calendar would open without any. */
export const createBuildClinicHoursQuery = rememberBuilders((organizationId: string) =>
  onlyWhileFollowed((db: Db) =>
    db
      .selectFrom('organization_work_schedules')
      .where('organization_id', '=', organizationId)
      .select(['id', 'day_of_week', 'starts_at', 'ends_at']),
  ),
);

/** The weekly hours of the clinic's members who have hours of their own. */
export const inOrgMemberSchedulesQuery = rememberBuilders(
  (organizationId: string) => (db: Db) =>
    db
      .selectFrom('member_work_schedules as hours')
      .innerJoin('user_organization_associations as member', 'member.id', 'hours.organization_association_id')
      .where('member.organization_id', '=', organizationId)
      .select([
        'hours.id',
        'hours.organization_association_id as member_id',
        'hours.day_of_week',
        'hours.starts_at',
        'hours.ends_at',
      ]),
);

/** When somebody works elsewhere. What a colleague shares of it arrives without the name of the other clinic. */
export const externalCommitmentsQuery = rememberBuilders(
  (userId: string, organizationId: string) => (db: Db) =>
    db
      .selectFrom('member_work_schedules as hours')
      .leftJoin('user_organization_associations as member', 'member.id', 'hours.organization_association_id')
      .where('hours.user_id', '=', userId)
      .where((is) =>
        is.or([
          is('hours.organization_association_id', 'is', null),
          is('member.organization_id', 'is', null),
          is('member.organization_id', '!=', organizationId),
        ]),
      )
      .select(['hours.user_id', 'hours.day_of_week', 'hours.starts_at', 'hours.ends_at']),
);
