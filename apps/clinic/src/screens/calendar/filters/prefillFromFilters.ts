import type { StoredRow } from '@quorvelane/domain/tables';

/** What the calendar is narrowed to: null among the ids stands for "without one". */
type Selection = Readonly<Record<'patientIds' | 'chairIds' | 'memberIds', readonly (string | null)[] | null>>;

type AppointmentRights = { canAddOwnAppointment: boolean; canAddNonOwnAppointment: boolean };

/** The one that was chosen, or null if there are several or none. */
export const singleSelectedId = (ids: readonly (string | null)[] | null | undefined): string | null =>
  (ids?.length === 1 && ids[0]) || null;

/** A new appointment is for the patient, the chair and the doctor whose calendar is shown. */
export const appointmentPrefillFromFilters = (
  selection: Selection,
  viewerMemberId: string | null,
  { canAddOwnAppointment, canAddNonOwnAppointment }: AppointmentRights,
): Partial<StoredRow<'patient_appointments'>> => {
  if (!canAddOwnAppointment && !canAddNonOwnAppointment) return {};
  const patientId = singleSelectedId(selection.patientIds);
  const chairId = singleSelectedId(selection.chairIds);
  const memberId = singleSelectedId(selection.memberIds);
  const isForMember = memberId === viewerMemberId ? canAddOwnAppointment : canAddNonOwnAppointment;
  return {
    ...(patientId && { patient_profile_id: patientId }),
    ...(chairId && { assigned_chair_id: chairId }),
    ...(memberId && isForMember && { assigned_organization_member_id: memberId }),
  };
};
