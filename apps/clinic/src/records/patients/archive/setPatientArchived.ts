import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Options = { patientId: string; isArchived: boolean };

/** Archives a patient or brings the patient back. Nothing of the patient's is deleted. */
export const setPatientArchived = async (db: Kysely<ClinicDatabase>, { patientId, isArchived }: Options) => {
  const now = new Date().toISOString();
  await db
    .updateTable('patient_profiles')
    .set({ archived_at: isArchived ? now : null, updated_at: now })
    .where('id', '=', patientId)
    .execute();
};
