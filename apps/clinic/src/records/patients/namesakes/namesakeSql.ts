import { patientSoundSql } from '@quorvelane/domain/listIndexes';
import { sql } from 'kysely';
import { patientPhoneNumbersJson } from '../phoneNumbers/patientPhoneNumbersJson';

/** Whether a patient shares the name with another of the clinic. `patient` is what the query calls the patient's row. */
export const hasNamesake = (patient: string) =>
  sql<boolean>`exists (select 1 from patient_profiles as namesake
    where ${sql.raw(patientSoundSql('namesake.'))} = ${sql.raw(patientSoundSql(`${patient}.`))}
      and namesake.organization_id = ${sql.ref(`${patient}.organization_id`)}
      and namesake.id <> ${sql.ref(`${patient}.id`)})`;

/**
 * What tells a patient from others of the same name: the file number, or else a phone number. Null for everybody else.
 * Lists select it as `patient_number`, for the rows that they show: an index finds the others in microseconds.
 */
export const namesakeNumberExpr = sql<string | null>`case when ${hasNamesake('patient_profiles')} then coalesce(
  nullif(patient_profiles.org_local_id, ''), ${patientPhoneNumbersJson(sql.ref('patient_profiles.id'))} ->> 0) end`;
