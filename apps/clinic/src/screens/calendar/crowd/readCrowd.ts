import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { addDays, startOfDay, subDays } from 'date-fns';
import { type Kysely, sql } from 'kysely';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { createBuildDoctorsQuery } from '#/records/team/memberQueries';
import { crowdOf, type KnownCrowd } from './crowd';

const PAST_DAYS = 14;
/** The calendar may be opened next in some days. */
const COMING_DAYS = 7;
/** A task has no end. In the grid it is about as high as this. */
const TASK_MS = 15 * MINUTE_MS;

/** The clinic of a visit. The doctor's comes first: most visits name one, so that few patients have to be looked up. */
const clinicOfVisit = sql<string>`coalesce(
  (select organization_id from user_organization_associations where id = assigned_organization_member_id),
  (select organization_id from patient_profiles where id = patient_profile_id))`;

type Range = { organizationId: string; from: string; to: string };

const readVisits = (db: Kysely<ClinicDatabase>, { organizationId, from, to }: Range) =>
  db
    .selectFrom('patient_appointments')
    .select(['starts_at', 'ends_at', 'assigned_organization_member_id'])
    .where('starts_at', '>=', from)
    .where('starts_at', '<', to)
    .where('canceled_at', 'is', null)
    .where(sql<boolean>`status is not 'cancelled'`)
    .where(clinicOfVisit, '=', organizationId)
    .execute();

/** The tasks and absences that stand among the hours. */
const readOthers = async (db: Kysely<ClinicDatabase>, { organizationId, from, to }: Range) => {
  const tasks = await db
    .selectFrom('todos')
    .select('due_at')
    .where('organization_id', '=', organizationId)
    .where('due_at', '>=', from)
    .where('due_at', '<', to)
    .where(sql<boolean>`due_is_all_day is not 1`)
    .execute();
  const absences = await db
    .selectFrom('member_blocked_times')
    .select(['starts_at', 'ends_at'])
    .where('organization_id', '=', organizationId)
    .where('starts_at', '>=', from)
    .where('starts_at', '<', to)
    .where('member_id', 'is not', null)
    .where('start_date', 'is', null)
    .execute();
  const endOf = (due: string | null) => new Date(Date.parse(due ?? '') + TASK_MS).toISOString();
  return [...absences, ...tasks.map(({ due_at }) => ({ starts_at: due_at, ends_at: endOf(due_at) }))];
};

/** The crowd of the last and next days. A new clinic without visits counts as having all its doctors busy at once. */
export const readCrowd = async (
  { db, dialect, dbHelpers }: Pick<PowerSyncSystem, 'db' | 'dialect' | 'dbHelpers'>,
  organizationId: string,
): Promise<KnownCrowd> => {
  const today = startOfDay(new Date());
  const range = {
    organizationId,
    from: subDays(today, PAST_DAYS).toISOString(),
    to: addDays(today, COMING_DAYS).toISOString(),
  };
  const crowd = crowdOf({ visits: await readVisits(db, range), others: await readOthers(db, range), today });
  if (crowd) return crowd;
  const doctors = await createBuildDoctorsQuery(organizationId)(db, dialect, dbHelpers).execute();
  const count = Math.max(1, doctors.length);
  return { atOnce: count, doctors: count };
};
