/*
 * Writes edited hours to the local database by deleting a subject's rows and inserting its new
 * ones. `submitSchedules` first picks the subjects that differ from the stored state its caller
 * passes, then replaces them all in one transaction, so a failure leaves every old week in place.
 * `submitOrganizationSchedule` replaces the clinic's hours without comparing.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { ScheduleFormValues, ScheduleSubject, SchedulesFormValues } from './scheduleWeek';
import { dirtySubjectIndexes } from './subjectIndexes';
import { formValuesToRows, memberFormValuesToRows } from './weekRows';

type Db = Kysely<ClinicDatabase>;

/**
 * Called once for each save, so that all its rows carry the same time. Periods that stay are
 * inserted anew and get a new `created_at` as well.
 */
const timesOfSave = () => {
  const now = new Date().toISOString();
  return { created_at: now, updated_at: now };
};
type Times = ReturnType<typeof timesOfSave>;

const replaceClinicHours = async (transaction: Db, organizationId: string, week: ScheduleFormValues, times: Times) => {
  const rows = formValuesToRows(week, organizationId).map((row) => ({ ...row, ...times }));
  await transaction.deleteFrom('organization_work_schedules').where('organization_id', '=', organizationId).execute();
  // A closed week has no rows, and an insert without values would be invalid SQL.
  if (rows.length > 0) await transaction.insertInto('organization_work_schedules').values(rows).execute();
  return rows.length;
};

const replaceMemberHours = async (transaction: Db, subject: ScheduleSubject, times: Times) => {
  // The member's other clinics find the hours by `user_id`, which the server would add only later.
  const member = await transaction
    .selectFrom('user_organization_associations')
    .select('user_id')
    .where('id', '=', subject.memberId)
    .executeTakeFirst();
  // Stays null if the membership is not found here.
  const rows = memberFormValuesToRows(subject).map((row) => ({ ...row, ...times, user_id: member?.user_id ?? null }));
  await transaction
    .deleteFrom('member_work_schedules')
    .where('organization_association_id', '=', subject.memberId)
    .execute();
  if (rows.length > 0) await transaction.insertInto('member_work_schedules').values(rows).execute();
  return rows.length;
};

type Options = { organizationId: string; stored: SchedulesFormValues; values: SchedulesFormValues };

/** Stores the hours that were changed, each subject's as a whole. */
export const submitSchedules = async (db: Db, { organizationId, stored, values }: Options) => {
  const changed = dirtySubjectIndexes(stored, values).flatMap((index) => values.subjects[index] ?? []);
  // Returns before a transaction is opened, so an unchanged form writes and queues nothing.
  if (changed.length === 0) return { subjectCount: 0, rowCount: 0 };
  const times = timesOfSave();
  const rowCount = await db.transaction().execute(async (transaction) => {
    let count = 0;
    // One after the other, since they share the transaction.
    for (const subject of changed) {
      count += await (subject.memberId
        ? replaceMemberHours(transaction, subject, times)
        : replaceClinicHours(transaction, organizationId, subject, times));
    }
    return count;
  });
  return { subjectCount: changed.length, rowCount };
};

/** Stores the clinic's hours, whatever was there. */
export const submitOrganizationSchedule = (
  db: Db,
  { organizationId, values }: { organizationId: string; values: ScheduleFormValues },
) =>
  db.transaction().execute(async (transaction) => ({
    rowCount: await replaceClinicHours(transaction, organizationId, values, timesOfSave()),
  }));
