import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { namesakeNumberExpr } from '../patients/namesakes/namesakeSql';
import { treatmentServiceNameExpr } from '../services/treatmentTypeNames';
import { type AppointmentConditions, appointmentsInWindow } from './appointmentsInWindow';

/** A clinic's appointments from one moment to another, in the order of time. */
export const createBuildAppointmentsQuery = rememberBuilders(
  (start: Date, end: Date, filters: AppointmentConditions, organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    appointmentsInWindow(db, { start, end }, filters, organizationId)
      .select(['patient_profiles.first_name', 'patient_profiles.last_name', 'treatments.treatment_type_id'])
      .select([treatmentServiceNameExpr().as('treatment_type_name'), namesakeNumberExpr.as('patient_number')])
      .selectAll('patient_appointments')
      .orderBy('patient_appointments.starts_at')
      .orderBy('patient_appointments.id'),
);
