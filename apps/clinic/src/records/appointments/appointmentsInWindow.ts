import { LONGEST_APPOINTMENT_MS } from '@quorvelane/domain/longestAppointment';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { anyHolds } from '#/library/data/anyHolds';
import { type AppointmentStatus, isStatusFilterActive, normalizedStatusExpr } from './appointmentStatus';

/** The time span of a calendar page, both ends included. */
export type ItemsWindow = { start: Date; end: Date };

type Ids = readonly (string | null)[] | null | undefined;

/** Filters for appointments. One that is left out or null lets all of them pass. */
export type AppointmentConditions = {
  appointments?: 'all' | 'none';
  statuses?: readonly AppointmentStatus[];
  /** Ignored while `statuses` filters. */
  includeCanceled?: boolean;
  patientProfileIds?: readonly string[] | null;
  /** A null among the ids stands for appointments without a treatment. */
  treatmentTypeIds?: Ids;
  /** Doctors' memberships. A null among the ids stands for appointments without a doctor. */
  assignedOrganizationMemberIds?: Ids;
  assignedChairIds?: Ids;
};

/** Null if everybody's appointments are shown. */
export const activePatientIds = (ids: readonly string[] | null | undefined) => (ids?.length ? ids : null);

/** Null if all services are shown. */
export const activeTreatmentTypeFilter = (ids: Ids) =>
  ids?.length ? { ids: ids.filter((id) => id !== null), includeNoTreatment: ids.includes(null) } : null;

export const isIn = (column: string, values: readonly string[]) =>
  sql<boolean>`${sql.ref(column)} in (${sql.join(values)})`;

/** Like `isIn`; a null among the ids also finds rows in which the column is null. */
export const isInOrNone = (column: string, ids: readonly (string | null)[]) => {
  const known = ids.filter((id) => id !== null);
  return known.length < ids.length
    ? anyHolds([isIn(column, known), sql<boolean>`${sql.ref(column)} is null`])
    : isIn(column, known);
};

const statusCondition = ({ statuses, includeCanceled = true }: AppointmentConditions) => {
  if (statuses && isStatusFilterActive(statuses)) {
    return sql<boolean>`${normalizedStatusExpr('patient_appointments')} in (${sql.join(statuses)})`;
  }
  return includeCanceled
    ? null
    : sql<boolean>`patient_appointments.canceled_at is null and patient_appointments.status is not 'cancelled'`;
};

const conditionsOf = ({ start, end }: ItemsWindow, filters: AppointmentConditions, organizationId: string) => {
  const patientIds = activePatientIds(filters.patientProfileIds);
  const services = activeTreatmentTypeFilter(filters.treatmentTypeIds);
  const earliestStart = new Date(start.getTime() - LONGEST_APPOINTMENT_MS);
  const { assignedOrganizationMemberIds: doctorIds, assignedChairIds: chairIds } = filters;
  return allHold([
    // Follows from the last bound, but without it all older appointments would be read.
    sql<boolean>`patient_appointments.starts_at >= ${earliestStart.toISOString()}`,
    sql<boolean>`patient_appointments.starts_at <= ${end.toISOString()}`,
    sql<boolean>`patient_appointments.ends_at >= ${start.toISOString()}`,
    // An appointment is in its patient's clinic. A patient whom the member may not see isn't here.
    sql<boolean>`coalesce(patient_profiles.organization_id, user_organization_associations.organization_id)
      = ${organizationId}`,
    filters.appointments === 'none' ? sql<boolean>`false` : null,
    statusCondition(filters),
    patientIds && isIn('patient_appointments.patient_profile_id', patientIds),
    services &&
      anyHolds([
        isIn('treatments.treatment_type_id', services.ids),
        ...(services.includeNoTreatment ? [sql<boolean>`patient_appointments.treatment_id is null`] : []),
      ]),
    doctorIds?.length ? isInOrNone('patient_appointments.assigned_organization_member_id', doctorIds) : null,
    chairIds?.length ? isInOrNone('patient_appointments.assigned_chair_id', chairIds) : null,
  ]);
};

/** A clinic's appointments that reach into a window and pass the filters, with whom and what they are for. */
export const appointmentsInWindow = (
  db: Kysely<ClinicDatabase>,
  window: ItemsWindow,
  filters: AppointmentConditions,
  organizationId: string,
) =>
  db
    .selectFrom('patient_appointments')
    .leftJoin('patient_profiles', 'patient_profiles.id', 'patient_appointments.patient_profile_id')
    .leftJoin(
      'user_organization_associations',
      'user_organization_associations.id',
      'patient_appointments.assigned_organization_member_id',
    )
    .leftJoin('treatments', 'treatments.id', 'patient_appointments.treatment_id')
    .where(conditionsOf(window, filters, organizationId));
