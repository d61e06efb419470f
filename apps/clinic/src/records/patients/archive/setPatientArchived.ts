import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Options = { patientId: string; isArchived: boolean };

/** Archives or restores a patient. None of the patient's records are deleted. */
export const setPatientArchived = async (db: Kysely<ClinicDatabase>, { patientId, isArchived }: Options) => {
  const now = new Date().toISOString();
  await db
    .updateTable('patient_profiles')
    .set({ archived_at: isArchived ? now : null, updated_at: now })
    .where('id', '=', patientId)
    .execute();
};
