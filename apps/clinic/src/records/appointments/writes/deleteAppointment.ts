/*
 * Deletes one appointment row by its id; an id that matches no row raises no error.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

export const deleteAppointment = async (db: Kysely<ClinicDatabase>, appointmentId: string): Promise<void> => {
  await db.deleteFrom('patient_appointments').where('id', '=', appointmentId).execute();
};
