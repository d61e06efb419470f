import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { isAmong } from '#/library/data/isAmong';
import { patientPhoneNumbersJson } from '../phoneNumbers/patientPhoneNumbersJson';
import { hasNamesake } from './namesakeSql';

/**
 * Of the given patients, those who share their name with another patient of the clinic, with their file and phone
 * numbers.
 */
export const createBuildNamesakesQuery = (ids: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_profiles as patient')
    .where(isAmong('patient.id', ids))
    .where(hasNamesake('patient'))
    .select(['patient.id', 'patient.org_local_id'])
    .select(({ ref }) => sql<string | null>`${patientPhoneNumbersJson(ref('patient.id'))} ->> 0`.as('phone_number'));
