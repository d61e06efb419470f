import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/** "Coming appointments" for `sayCount`. */
export const COMING_VISITS = {
  one: 'موعد قادم',
  two: 'موعدان قادمان',
  few: 'مواعيد قادمة',
  many: 'موعدًا قادمًا',
  other: 'موعد قادم',
};

const comingVisits = (db: Kysely<ClinicDatabase>, from: string) =>
  db
    .selectFrom('patient_appointments')
    .where('starts_at', '>=', from)
    .where('canceled_at', 'is', null)
    .where(sql<boolean>`coalesce(status, 'scheduled') = 'scheduled'`);

/** The unary plus keeps SQLite off the index by doctor, which would read years of past appointments, too. */
const doctorId = sql<string>`+assigned_organization_member_id`;

/** How many appointments a member still has to come. */
export const countComingVisits = async (db: Kysely<ClinicDatabase>, memberId: string): Promise<number> => {
  const { count } = await comingVisits(db, new Date().toISOString())
    .where(doctorId, '=', memberId)
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow();
  return count;
};

const doctorName = (column: 'first_name' | 'last_name') => sql<string | null>`(select ${sql.ref(column)}
  from user_profiles where user_id =
    (select user_id from user_organization_associations where id = assigned_organization_member_id) limit 1)`;

/** Doctors who have left the clinic but still have coming appointments: how many, and the next one. */
export const createBuildOrphanedVisitsQuery = rememberBuilders(
  (organizationId: string, from: string) => (db: Kysely<ClinicDatabase>) =>
    comingVisits(db, from)
      .where(
        sql<boolean>`${doctorId} in (select id from user_organization_associations
          where organization_id = ${organizationId} and disabled_at is not null)`,
      )
      .select(({ fn }) => [
        'assigned_organization_member_id as doctor_id',
        doctorName('first_name').as('first_name'),
        doctorName('last_name').as('last_name'),
        fn.countAll<number>().as('count'),
        // Besides `min`, SQLite takes plain columns, as `id`, from the row that has the minimum.
        fn.min<string>('starts_at').as('starts_at'),
        'id',
      ])
      .groupBy('assigned_organization_member_id')
      .orderBy('starts_at'),
);
