import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { SlotCandidate } from '../schedulingContext';

/** The fields of the appointment's form that decide about conflicts, as far as they are filled in. */
export type AppointmentSlotInput = {
  startsAtISO: string | null | undefined;
  durationMinutes: number | null | undefined;
  patientId?: string | null;
  /** The doctor's membership. */
  doctorId?: string | null;
  chairId?: string | null;
  /** The appointment that is being edited. */
  id?: string | null;
};

export const toCandidate = (slot: AppointmentSlotInput): SlotCandidate | null => {
  const startsAt = slot.startsAtISO ? Date.parse(slot.startsAtISO) : Number.NaN;
  const duration = slot.durationMinutes ?? 0;
  if (Number.isNaN(startsAt) || !Number.isFinite(duration) || duration <= 0) return null;
  return {
    startsAt,
    endsAt: startsAt + duration * MINUTE_MS,
    patientId: slot.patientId || null,
    doctorId: slot.doctorId || null,
    chairId: slot.chairId || null,
    excludeAppointmentId: slot.id || null,
  };
};
