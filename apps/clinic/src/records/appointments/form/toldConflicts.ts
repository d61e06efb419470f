import type { RuleKind, SchedulingConflict } from '../scheduling/schedulingContext';
import type { AppointmentFormValues } from './appointmentValues';

/** What speaks against a doctor, a chair or a patient at the time, not against the time itself. */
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
  /** Since when this start stands in the form. */
  startSetAt: number;
  startsAt: number;
  /** Whether a field was changed here. */
  isChanged: (...names: (keyof AppointmentFormValues)[]) => boolean;
};

/**
 * The conflicts that are worth a word. Whoever corrects the note of a stored appointment is told nothing of its time, and
 * nobody was late because the clock went on while the form was open.
 */
export const toldConflicts = (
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
