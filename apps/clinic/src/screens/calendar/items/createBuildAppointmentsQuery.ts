import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '../../../library/data/rememberBuilders';
import { treatmentServiceNameExpr } from '../../../records/services/treatmentTypeNames';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { appointmentsInWindow } from './appointmentsInWindow';

/** The appointments that the calendar shows from one moment to another, in the order of time, as they are exported. */
export const createBuildAppointmentsQuery = rememberBuilders(
  (start: Date, end: Date, filters: AppointmentFilters, organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    appointmentsInWindow(db, { start, end }, filters, organizationId)
      .select(['patient_profiles.first_name', 'patient_profiles.last_name', 'treatments.treatment_type_id'])
      .select(treatmentServiceNameExpr().as('treatment_type_name'))
      .selectAll('patient_appointments')
      .orderBy('patient_appointments.starts_at')
      .orderBy('patient_appointments.id'),
);
