/*
 * Builds the query that selects one appointment by its id, on whichever database it is then given.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

export const createBuildAppointmentQuery = rememberBuilders(
  (appointmentId: string) => (db: Kysely<ClinicDatabase>) =>
    db.selectFrom('patient_appointments').selectAll().where('id', '=', appointmentId),
);
