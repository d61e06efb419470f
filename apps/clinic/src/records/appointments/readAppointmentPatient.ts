import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { getFullName } from '#/utils/getFullName';

/** The name of an appointment's patient, for confirmation dialogs. */
export const readAppointmentPatient = async (db: Kysely<ClinicDatabase>, appointmentId: string) =>
  getFullName(
    (await db
      .selectFrom('patient_appointments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'patient_appointments.patient_profile_id')
      .select(['patient_profiles.first_name', 'patient_profiles.last_name'])
      .where('patient_appointments.id', '=', appointmentId)
      .executeTakeFirst()) ?? {},
  );
