/*
 * Writes one sample appointment together with the history of its status. historyOf first works out
 * the steps from the slot and the present moment; the last step gives the appointment's status,
 * and the same steps then become a chain of status events, so the row and its events agree. The
 * new appointment is also noted on the patient.
 */
import { VISIT_NOTES } from './content/daily.ts';
import type { Slot } from './diary.ts';
import type { Draft } from './draft.ts';
import type { Patient } from './patients.ts';
import type { Doctor } from './treatments.ts';

export type Appointment = {
  patient: Patient;
  doctor?: Doctor;
  treatmentId?: string;
  stepId?: string;
  slot: Slot;
  minutes: number;
  /**
   * An ISO instant: it becomes created_at, and a cancellation is dated from it.
   */
  bookedAt: string;
  /** The patient didn't come, or said so before. */
  isMissed?: boolean;
  notes?: string;
};

/**
 * The steps run from oldest to newest, since the last one is taken as the present status.
 */
type Step = [status: string, at: string];

const NOTED_SHARE = 1 / 6;

/** How long before the visit a patient sits in the waiting room. */
const WAITING_MINUTES = 10;

/**
 * An empty history means that the appointment is still scheduled.
 */
const historyOf = (
  { calendar, random }: Draft,
  { slot: { day, minute }, minutes, isMissed, bookedAt }: Appointment,
): Step[] => {
  // These are ISO strings in UTC, so comparing them as text also orders them by time.
  const [startsAt, endsAt] = [calendar.at(day, minute), calendar.at(day, minute + minutes)];
  const arrivesAt = calendar.at(day, minute - WAITING_MINUTES);
  if (isMissed) {
    // Only a visit whose time is over can be a no-show; any other missed one was cancelled 90
    // minutes after the booking, or now if that would lie ahead.
    return endsAt <= calendar.now && random.chance(0.4)
      ? [['no_show', calendar.after(endsAt, 5)]]
      : [['cancelled', calendar.after(bookedAt, 90)]];
  }
  if (arrivesAt > calendar.now) return [];
  const completed: Step = ['completed', endsAt];
  if (endsAt > calendar.now) return [['checked_in', arrivesAt]];
  // A visit from 10:00 to 10:30 has checked_in from 9:50 and completed from 10:30. Visits from
  // more than 30 days back keep only the completed step.
  return startsAt > calendar.at(-30, 0) ? [['checked_in', arrivesAt], completed] : [completed];
};

export const addAppointment = (draft: Draft, appointment: Appointment): void => {
  const { add, calendar, aside } = draft;
  const { patient, doctor, treatmentId, stepId, slot, minutes, bookedAt, notes } = appointment;
  const history = historyOf(draft, appointment);
  const [status, changedAt] = history.at(-1) ?? ['scheduled', bookedAt];
  const startsAt = calendar.at(slot.day, slot.minute);
  const id = add('patient_appointments', {
    patient_profile_id: patient.id,
    treatment_id: treatmentId ?? null,
    treatment_type_step_id: stepId ?? null,
    starts_at: startsAt,
    ends_at: calendar.at(slot.day, slot.minute + minutes),
    status,
    canceled_at: status === 'cancelled' ? changedAt : null,
    notes: notes ?? (aside.chance(NOTED_SHARE) ? aside.pick(VISIT_NOTES) : null),
    assigned_organization_member_id: doctor?.memberId ?? null,
    assigned_chair_id: doctor?.chairOn(slot.day) ?? null,
    created_at: bookedAt,
    updated_at: changedAt,
  });
  patient.appointments.push({ id, day: slot.day, startsAt });
  // Each event starts where the one before ended: scheduled to checked_in, then checked_in to
  // completed.
  let from_status = 'scheduled';
  for (const [to_status, created_at] of history) {
    add('patient_appointment_status_events', {
      patient_appointment_id: id,
      from_status,
      to_status,
      changed_by_member_id: doctor?.memberId ?? null,
      created_at,
    });
    from_status = to_status;
  }
};
