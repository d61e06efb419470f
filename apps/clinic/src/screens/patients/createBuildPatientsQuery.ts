/*
 * Builds the Kysely queries for the patient list and for its export. Both start from `patientsOf`,
 * which sets the clinic, leaves out archived patients and applies the order, so that an export
 * holds the same patients in the same order as the list. Each then adds its own columns by
 * correlated subqueries, which keep one row for each patient however many phone numbers or labels
 * there are.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import type { DbHelpers } from '../../library/data/dbHelpers';
import type { PatientSortKey } from './patientSorts';

type Options = { organizationId: string; sort: PatientSortKey };

/**
 * `as const` keeps the column names and directions as literal types, which `orderBy` needs to
 * check them.
 */
const orders = {
  recentlyUpdated: ['updated_at', 'desc'],
  recentlyAdded: ['created_at', 'desc'],
  oldestAdded: ['created_at', 'asc'],
} as const;

/**
 * Subqueries of both callers refer to `patient_profiles.id`, so the table can't be given an alias
 * here alone.
 */
const patientsOf = (db: Kysely<ClinicDatabase>, { organizationId, sort }: Options) => {
  // For `recentlyUpdated` this gives `updated_at desc`, with `created_at desc` deciding between
  // equal times.
  const [column, direction] = orders[sort];
  return db
    .selectFrom('patient_profiles')
    .where('organization_id', '=', organizationId)
    .where('archived_at', 'is', null)
    .orderBy(column, direction)
    .orderBy('created_at', direction)
    .select(['patient_profiles.id', 'first_name', 'last_name', 'org_local_id']);
};

/** A clinic's patients, each with the first phone number. */
export const createBuildPatientsQuery = (options: Options) => (db: Kysely<ClinicDatabase>) =>
  patientsOf(db, options).select((row) =>
    row
      .selectFrom('patient_phone_numbers')
      .select('value')
      .whereRef('patient_phone_numbers.patient_profile_id', '=', 'patient_profiles.id')
      .orderBy('order_key')
      .limit(1)
      .as('phone'),
  );

/** The same patients with all that an export tells of them. */
export const createBuildPatientsExportQuery =
  (options: Options) => (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) =>
    patientsOf(db, options).select((row) => [
      'date_of_birth',
      'gender',
      'note',
      'patient_profiles.created_at',
      dbHelpers.patientPhoneNumbersJson(row.ref('patient_profiles.id')).as('phone_numbers'),
      jsonArrayFrom(
        row
          .selectFrom('patient_profile_label_associations as link')
          .innerJoin('patient_profile_labels as label', 'label.id', 'link.patient_profile_label_id')
          .whereRef('link.patient_profile_id', '=', 'patient_profiles.id')
          .select('label.label'),
      ).as('labels'),
    ]);
