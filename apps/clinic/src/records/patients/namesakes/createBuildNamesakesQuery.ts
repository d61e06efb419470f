import { patientSoundSql } from '@quorvelane/domain/listIndexes';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { isAmong } from '#/library/data/isAmong';
import { patientPhoneNumbersJson } from '../phoneNumbers/patientPhoneNumbersJson';

const hasSameName = sql<boolean>`${sql.raw(patientSoundSql('other.'))} = ${sql.raw(patientSoundSql('patient.'))}`;

/**
 * Of the given patients, those who share their name with another patient of the clinic, with their file and phone
 * numbers.
 */
export const createBuildNamesakesQuery = (ids: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles as patient')
    .where(isAmong('patient.id', ids))
    .where(({ exists, selectFrom }) =>
      exists(
        selectFrom('patient_profiles as other')
          .select('other.id')
          .where(hasSameName)
          .whereRef('other.organization_id', '=', 'patient.organization_id')
          .whereRef('other.id', '<>', 'patient.id'),
      ),
    )
    .select(['patient.id', 'patient.org_local_id'])
    .select(({ ref }) => sql<string | null>`${patientPhoneNumbersJson(ref('patient.id'))} ->> 0`.as('phone_number'));
