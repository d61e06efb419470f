import type { Ability } from '@quorvelane/domain/permissions';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { decideAppointmentSubmit } from './decideAppointmentSubmit';

type MemberId = string | null | undefined;
type Appointment = { id?: string; assigned_organization_member_id?: MemberId };

/** What the member may do with the appointment in the form. Takes the appointment as it is stored. */
export const useAppointmentFormRights = ({ id, assigned_organization_member_id: storedDoctorId }: Appointment) => {
  const checker = useAbilityChecker();
  const viewerMemberId = usePermissionChecker()?.memberId ?? null;
  const isNew = !id;
  const check = (ability: Ability) => checker?.check(ability) ?? { ok: false, reasons: [] };
  const decide = (doctorId: MemberId) =>
    decideAppointmentSubmit({
      isNew,
      assignedMemberId: doctorId,
      storedAssignedMemberId: storedDoctorId,
      viewerMemberId,
      check,
    });
  return {
    viewerMemberId,
    /** Whether the appointment can be saved if this doctor is chosen, and which doctor it then gets. */
    decide,
    /** Whether it would get exactly this doctor: members who book only for themselves get themselves. */
    canSaveFor: (doctorId: MemberId) => {
      const decision = decide(doctorId);
      return decision.kind === 'allowed' && decision.assignedMemberId === (doctorId || null);
    },
    canAssignOthers: check({ on: 'non_own_appointments', action: isNew ? 'add' : 'edit' }).ok,
  };
};

export type AppointmentFormRights = ReturnType<typeof useAppointmentFormRights>;
