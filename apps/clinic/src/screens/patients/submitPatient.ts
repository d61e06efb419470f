import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../utils/createId';

export type PatientValues = { first_name: string; last_name: string; org_local_id: string };

/** Saves a new patient of a clinic and returns the patient's id. */
export const submitPatient = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, values }: { organizationId: string; values: PatientValues },
) => {
  const id = createId();
  const now = new Date().toISOString();
  await db
    .insertInto('patient_profiles')
    .values({
      id,
      organization_id: organizationId,
      first_name: values.first_name.trim(),
      last_name: values.last_name.trim(),
      org_local_id: values.org_local_id.trim() || null,
      created_at: now,
      updated_at: now,
    } as ClinicDatabase['patient_profiles'])
    .execute();
  return id;
};
