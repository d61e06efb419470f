/*
 * Turns a period and the schedule's filters into a query for appointments. The filters are first
 * translated into the form that the shared appointments builder takes, and that builder is made
 * once for the given arguments. The returned function runs it on a database and adds the chair's
 * colour, the tooth ids and the assigned doctor.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { createBuildAppointmentsQuery } from '#/records/appointments/createBuildAppointmentsQuery';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';

type ScheduleFilters = {
  /** Cancelled appointments are left out only when this is false. */
  include_canceled?: boolean;
  patient_profile_id?: string;
  /** Members; null stands for appointments without one. */
  assigned_organization_member_id?: readonly { id: string | null }[];
};

/**
 * Goes from the appointment's member id to a user id, and from there to the profile. As a subquery
 * in the select list it gives null where no profile is found, and the appointment stays in the
 * list.
 */
const doctorName = (column: 'first_name' | 'last_name') => sql<string | null>`(select ${sql.ref(column)}
  from user_profiles where user_id = (select user_id from user_organization_associations
    where id = patient_appointments.assigned_organization_member_id) limit 1)`;

/** A clinic's appointments that overlap or touch the time from `start` to `end`, with what a list shows of them. */
export const createBuildScheduleQuery = rememberBuilders(
  (start: Date, end: Date, filters: ScheduleFilters, organizationId: string) => {
    const { include_canceled, patient_profile_id, assigned_organization_member_id: members } = filters;
    // A missing or empty patient id becomes null instead of a list with one useless id. Members [{
    // id: 'a' }, { id: null }] become ['a', null], so the null survives; without members the value
    // stays undefined, which differs from an empty list.
    const build = createBuildAppointmentsQuery(
      start,
      end,
      {
        includeCanceled: include_canceled,
        patientProfileIds: patient_profile_id ? [patient_profile_id] : null,
        assignedOrganizationMemberIds: members?.map(({ id }) => id),
      },
      organizationId,
    );
    // The left join keeps appointments without a chair; their colour is null.
    return (db: Kysely<ClinicDatabase>) =>
      build(db)
        .leftJoin('chairs', 'chairs.id', 'patient_appointments.assigned_chair_id')
        .select([
          'patient_profiles.archived_at as patient_archived_at',
          'chairs.hex_color as chair_hex_color',
          treatmentToothIdsExpr('patient_appointments.treatment_id').as('tooth_ids'),
          doctorName('first_name').as('assigned_doctor_first_name'),
          doctorName('last_name').as('assigned_doctor_last_name'),
          sql<string | null>`(select user_id from user_organization_associations
            where id = patient_appointments.assigned_organization_member_id)`.as('assigned_doctor_user_id'),
        ]);
  },
);
