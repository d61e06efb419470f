import type { StoredRow } from '@quorvelane/domain/tables';

/** The filters of the calendar. Null among the ids stands for "without one". */
type Selection = Readonly<Record<'patientIds' | 'chairIds' | 'memberIds', readonly (string | null)[] | null>>;

type AppointmentRights = { canAddOwnAppointment: boolean; canAddNonOwnAppointment: boolean };

/** The only chosen id; null if there are several or none. */
export const singleSelectedId = (ids: readonly (string | null)[] | null | undefined): string | null =>
  (ids?.length === 1 && ids[0]) || null;

/** The patient, chair and doctor of a new appointment, where the calendar is filtered to a single one. */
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
