/*
 * Builds the subqueries that add phone numbers and labels to each patient's row, so that a patient
 * with several of them still takes up one row. The results are JSON texts, which
 * `decodePatientRow` parses.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type ExpressionBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { patientPhoneNumbersJson } from '../phoneNumbers/patientPhoneNumbersJson';

/** Columns with a patient's phone numbers and labels, without duplicates, as JSON texts. */
export const patientLists = (
  row: ExpressionBuilder<ClinicDatabase, 'patient_profiles'>,
  { jsonArrayFrom }: DbHelpers,
) => {
  // Both label columns extend this query; Kysely's builders are immutable, so neither `select`
  // affects the other. The inner join skips links whose label has no row.
  const labelsOf = row
    .selectFrom('patient_profile_label_associations as link')
    .innerJoin('patient_profile_labels as label', 'label.id', 'link.patient_profile_label_id')
    .whereRef('link.patient_profile_id', '=', 'patient_profiles.id');
  return [
    patientPhoneNumbersJson(row.ref('patient_profiles.id')).as('phone_numbers'),
    jsonArrayFrom(
      labelsOf.select(['label.id', 'label.label', 'label.hex_color', 'label.created_by_system_for_purpose']).distinct(),
    )
      .$castTo<string>()
      .as('labels'),
    sql<string>`(${labelsOf.select(sql`json_group_array(distinct label.id)`.as('ids'))})`.as('label_ids'),
  ] as const;
};
