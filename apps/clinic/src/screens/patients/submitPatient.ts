/*
 * Creates a patient from entered values. The id, the timestamp and the normalized phone numbers
 * are prepared first, and then the profile and its numbers are written in one transaction, so a
 * failure while saving numbers leaves no patient without them.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { savePatientPhoneNumbers } from '../../library/patientPhoneNumbers/savePatientPhoneNumbers';
import { createId } from '../../utils/createId';

export type PatientValues = {
  first_name: string;
  last_name?: string | null;
  org_local_id?: string | null;
  phone_numbers?: readonly (string | null | undefined)[];
};

type Options = {
  organizationId: string;
  values: PatientValues;
  /** In which phone numbers without a country are read. */
  country?: string | null;
};

/** Saves a new patient of a clinic and returns the patient's id. */
export const submitPatient = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, values: { first_name, last_name, org_local_id, phone_numbers = [] }, country }: Options,
) => {
  const id = createId();
  const now = new Date().toISOString();
  // Missing entries become empty strings, since the list may hold null or undefined.
  const numbers = normalizePhoneNumbersToE164(
    phone_numbers.map((number) => number ?? ''),
    country,
  );
  await db.transaction().execute(async (transaction) => {
    // Names are trimmed. A missing last name is stored as an empty string, while a missing or
    // blank org_local_id becomes null.
    await transaction
      .insertInto('patient_profiles')
      .values({
        id,
        organization_id: organizationId,
        first_name: first_name.trim(),
        last_name: last_name?.trim() ?? '',
        org_local_id: org_local_id?.trim() || null,
        created_at: now,
        updated_at: now,
      } as ClinicDatabase['patient_profiles'])
      .execute();
    await savePatientPhoneNumbers(transaction, id, numbers, { now, country });
  });
  return id;
};
