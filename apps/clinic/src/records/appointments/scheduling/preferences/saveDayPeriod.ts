/*
 * Builds the queries for the preferred day period and writes changes to it. A patient's preference
 * is a column of the patient's own row, while a doctor's is looked up by clinic and member and
 * then updated or inserted. The query builders take the ids first and the database later, so that
 * a live query can supply it.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';
import type { DayPeriod } from '../schedulingConfig';

type Db = Kysely<ClinicDatabase>;

export const createBuildPatientDayPeriodQuery = (patientId: string) => (db: Db) =>
  db.selectFrom('patient_profiles').select('preferred_day_period').where('id', '=', patientId);

/**
 * Shared by reading and saving, so that both find the row by the same two ids; each caller selects
 * its own columns.
 */
const preferenceOf = (db: Db, organizationId: string, memberId: string) =>
  db
    .selectFrom('member_scheduling_preferences')
    .where('organization_id', '=', organizationId)
    .where('member_id', '=', memberId)
    .limit(1);

export const createBuildDoctorDayPeriodQuery = (organizationId: string, memberId: string) => (db: Db) =>
  preferenceOf(db, organizationId, memberId).select('preferred_day_period');

/**
 * An id without a row changes nothing and raises no error.
 */
export const savePatientDayPeriod = async (db: Db, patientId: string, value: DayPeriod | null): Promise<void> => {
  await db
    .updateTable('patient_profiles')
    .set({ preferred_day_period: value, updated_at: new Date().toISOString() })
    .where('id', '=', patientId)
    .execute();
};

/** A clinic keeps one row for each doctor; an emptied preference stays as a row. */
export const saveDoctorDayPeriod = (
  db: Db,
  organizationId: string,
  memberId: string,
  value: DayPeriod | null,
): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const now = new Date().toISOString();
    const changes = { preferred_day_period: value, updated_at: now };
    // The lookup must go through `tx` like the writes, so that it belongs to the same transaction.
    const known = await preferenceOf(tx, organizationId, memberId).select('id').executeTakeFirst();
    if (known) {
      await tx.updateTable('member_scheduling_preferences').set(changes).where('id', '=', known.id).execute();
      return;
    }
    const row = { id: createId(), organization_id: organizationId, member_id: memberId, created_at: now, ...changes };
    await tx.insertInto('member_scheduling_preferences').values(row).execute();
  });
