import type { StoredRow } from '@quorvelane/domain/tables';

/** What the calendar is narrowed to: null among the ids stands for "without one". */
type Selection = Readonly<Record<'patientIds' | 'chairIds' | 'memberIds', readonly (string | null)[] | null>>;

type AppointmentRights = { canAddOwnAppointment: boolean; canAddNonOwnAppointment: boolean };
type TaskRights = { canAddOwnTask: boolean; canAddNonOwnTask: boolean };
type Assigned = { assigned_organization_member_id?: string };

/** The one that was chosen, or null if there are several or none. */
export const singleSelectedId = (ids: readonly (string | null)[] | null | undefined): string | null =>
  (ids?.length === 1 && ids[0]) || null;

const assignedFrom = (
  { memberIds }: Pick<Selection, 'memberIds'>,
  viewerMemberId: string | null,
  canAdd: { own: boolean; others: boolean },
): Assigned => {
  const memberId = singleSelectedId(memberIds);
  const isAllowed = memberId === viewerMemberId ? canAdd.own : canAdd.others;
  return memberId && isAllowed ? { assigned_organization_member_id: memberId } : {};
};

/** New time without appointments is for the member whose calendar is shown. */
export const blockedPrefillFromFilters = (
  selection: Pick<Selection, 'memberIds'>,
  viewerMemberId: string | null,
  { canAddOwnAppointment: own, canAddNonOwnAppointment: others }: AppointmentRights,
) => assignedFrom(selection, viewerMemberId, { own, others });

export const taskPrefillFromFilters = (
  selection: Pick<Selection, 'memberIds'>,
  viewerMemberId: string | null,
  { canAddOwnTask: own, canAddNonOwnTask: others }: TaskRights,
) => assignedFrom(selection, viewerMemberId, { own, others });

/** A new appointment is for the patient, the chair and the doctor whose calendar is shown. */
export const appointmentPrefillFromFilters = (
  selection: Selection,
  viewerMemberId: string | null,
  rights: AppointmentRights,
): Partial<StoredRow<'patient_appointments'>> => {
  if (!rights.canAddOwnAppointment && !rights.canAddNonOwnAppointment) return {};
  const patientId = singleSelectedId(selection.patientIds);
  const chairId = singleSelectedId(selection.chairIds);
  return {
    ...(patientId && { patient_profile_id: patientId }),
    ...(chairId && { assigned_chair_id: chairId }),
    ...blockedPrefillFromFilters(selection, viewerMemberId, rights),
  };
};
