import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { startOfDay, subDays } from 'date-fns';
import { type Kysely, sql } from 'kysely';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { createBuildDoctorsQuery } from '#/records/team/memberQueries';
import { type Crowd, crowdOf } from './crowd';

const PAST_DAYS = 14;

/** The clinic of a visit. The doctor's comes first: most visits name one, so that few patients have to be looked up. */
const clinicOfVisit = sql<string>`coalesce(
  (select organization_id from user_organization_associations where id = assigned_organization_member_id),
  (select organization_id from patient_profiles where id = patient_profile_id))`;

const recentVisits = (db: Kysely<ClinicDatabase>, organizationId: string) => {
  const today = startOfDay(new Date());
  return db
    .selectFrom('patient_appointments')
    .select(['starts_at', 'ends_at', 'assigned_organization_member_id'])
    .where('starts_at', '>=', subDays(today, PAST_DAYS).toISOString())
    .where('starts_at', '<', today.toISOString())
    .where('canceled_at', 'is', null)
    .where(sql<boolean>`status is not 'cancelled'`)
    .where(clinicOfVisit, '=', organizationId);
};

/** The crowd of the last days. A new clinic without visits counts as having all its doctors busy at once. */
export const readCrowd = async (
  { db, dialect, dbHelpers }: Pick<PowerSyncSystem, 'db' | 'dialect' | 'dbHelpers'>,
  organizationId: string,
): Promise<Crowd> => {
  const crowd = crowdOf(await recentVisits(db, organizationId).execute());
  if (crowd) return crowd;
  const doctors = await createBuildDoctorsQuery(organizationId)(db, dialect, dbHelpers).execute();
  const count = Math.max(1, doctors.length);
  return { atOnce: count, doctors: count };
};
