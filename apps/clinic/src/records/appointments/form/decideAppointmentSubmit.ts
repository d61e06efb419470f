import type { Ability, AbilityCheckResult, AbilityReason } from '@quorvelane/domain/permissions';
import { appointmentEditAbilityFor } from '../appointmentAbilities';

type MemberId = string | null | undefined;

type Options = {
  isNew: boolean;
  /** The doctor in the form. */
  assignedMemberId: MemberId;
  /** The doctor of the stored appointment. */
  storedAssignedMemberId: MemberId;
  viewerMemberId: MemberId;
  check: (ability: Ability) => AbilityCheckResult;
};

type AppointmentSubmitDecision =
  { kind: 'allowed'; assignedMemberId: string | null } | { kind: 'denied'; reasons: readonly AbilityReason[] };

/**
 * Whether the appointment may be saved, and for which doctor: whoever may book only for themselves books for
 * themselves. An edit needs the right to what it was and to what it becomes.
 */
export const decideAppointmentSubmit = ({
  isNew,
  assignedMemberId,
  storedAssignedMemberId,
  viewerMemberId,
  check,
}: Options): AppointmentSubmitDecision => {
  const doctorId = assignedMemberId || null;
  if (!isNew) {
    for (const id of [storedAssignedMemberId || null, doctorId]) {
      const { ok, reasons } = check(appointmentEditAbilityFor(id, viewerMemberId));
      if (!ok) return { kind: 'denied', reasons };
    }
    return { kind: 'allowed', assignedMemberId: doctorId };
  }
  const others = check({ on: 'non_own_appointments', action: 'add' });
  if (others.ok && (!doctorId || doctorId !== viewerMemberId)) return { kind: 'allowed', assignedMemberId: doctorId };
  if (!viewerMemberId) return { kind: 'denied', reasons: others.reasons };
  const own = check({ on: 'own_appointments', action: 'add' });
  return own.ok ? { kind: 'allowed', assignedMemberId: viewerMemberId } : { kind: 'denied', reasons: own.reasons };
};
