import type { RuleKind, SchedulingConflict } from '../scheduling/schedulingContext';
import type { AppointmentFormValues } from './appointmentValues';

/** The field at which a conflict is aimed. Kinds that are missing speak against the time itself. */
const FIELD_OF: { readonly [Kind in RuleKind]?: keyof AppointmentFormValues } = {
  doctor_conflict: 'assigned_organization_member_id',
  doctor_blocked: 'assigned_organization_member_id',
  member_outside_hours: 'assigned_organization_member_id',
  member_committed_elsewhere: 'assigned_organization_member_id',
  external_busy: 'assigned_organization_member_id',
  chair_conflict: 'assigned_chair_id',
  no_free_chair: 'assigned_chair_id',
  patient_conflict: 'patient_profile_id',
};

type Form = {
  isStored: boolean;
  /** When this start was entered. */
  startSetAt: number;
  startsAt: number;
  /** Whether a field was changed here. */
  isChanged: (...names: (keyof AppointmentFormValues)[]) => boolean;
};

/**
 * The conflicts that are worth a warning. Whoever corrects the note of a stored appointment is not warned of its time,
 * and a time doesn't count as past if it only became so while the form was open.
 */
export const relevantConflicts = (
  conflicts: readonly SchedulingConflict[],
  { isStored, startSetAt, startsAt, isChanged }: Form,
): readonly SchedulingConflict[] => {
  const isTimeChanged = isChanged('starts_at_date', 'starts_at_time', 'duration_hours', 'duration_minutes');
  return conflicts.filter(({ kind }) => {
    const field = FIELD_OF[kind];
    if (isStored && !isTimeChanged) return field !== undefined && isChanged(field);
    return kind !== 'past_time' || startsAt < startSetAt;
  });
};
