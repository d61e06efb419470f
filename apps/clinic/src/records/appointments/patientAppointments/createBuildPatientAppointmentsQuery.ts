import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';

/** A subquery for each appointment: a join by another column than the id would read everybody's names each time. */
const doctorName = (column: 'first_name' | 'last_name') => sql<string | null>`(select ${sql.ref(column)}
  from user_profiles where user_id = user_organization_associations.user_id limit 1)`;

/** A patient's appointments, or those for one of the treatments, the latest first. */
export const createBuildPatientAppointmentsQuery = rememberBuilders(
  (patientId: string, treatmentId?: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('patient_appointments')
      .leftJoin('patient_profiles', 'patient_profiles.id', 'patient_appointments.patient_profile_id')
      .leftJoin('treatments', 'treatments.id', 'patient_appointments.treatment_id')
      .leftJoin('chairs', 'chairs.id', 'patient_appointments.assigned_chair_id')
      .leftJoin(
        'user_organization_associations',
        'user_organization_associations.id',
        'patient_appointments.assigned_organization_member_id',
      )
      .selectAll('patient_appointments')
      .select([
        'patient_appointments.id as key',
        'treatments.treatment_type_id',
        'treatments.assigned_organization_member_id as treatment_assigned_organization_member_id',
        'patient_profiles.first_name as patient_first_name',
        'patient_profiles.last_name as patient_last_name',
        'chairs.hex_color as chair_hex_color',
        'user_organization_associations.user_id as assigned_doctor_user_id',
        treatmentServiceNameExpr().as('treatment_type_name'),
        doctorName('first_name').as('assigned_doctor_first_name'),
        doctorName('last_name').as('assigned_doctor_last_name'),
        treatmentToothIdsExpr('patient_appointments.treatment_id').as('tooth_ids'),
      ])
      .where('patient_appointments.patient_profile_id', '=', patientId)
      .$if(Boolean(treatmentId), (query) => query.where('patient_appointments.treatment_id', '=', treatmentId ?? ''))
      .orderBy('patient_appointments.starts_at', 'desc')
      .orderBy('patient_appointments.id'),
);
