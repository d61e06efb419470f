import type { Draft } from './draft.ts';
import type { Patient } from './patients.ts';

const SENDS = 60;

const outcomeOf = ({ random }: Draft, { phone, agreedToReminders }: Patient) => {
  if (!phone) return { status: 'skipped_no_mobile' };
  if (!agreedToReminders) return { status: 'skipped_no_consent' };
  const channel = random.chance(0.8) ? 'whatsapp' : 'sms';
  return random.chance(0.05) ? { channel, status: 'failed', error: 'unreachable' } : { channel, status: 'sent' };
};

/** The messages about the last appointments, and why some patients got none. */
export const addReminders = (draft: Draft, patients: readonly Patient[]): void => {
  const { add, calendar, random, clinicId } = draft;
  const latest = patients
    .flatMap((patient) => patient.appointments.map((appointment) => ({ patient, ...appointment })))
    .filter(({ startsAt }) => startsAt < calendar.now)
    .sort((a, b) => (a.startsAt < b.startsAt ? 1 : -1))
    .slice(0, SENDS);
  for (const { patient, id, day } of latest) {
    const outcome = outcomeOf(draft, patient);
    const at = calendar.past(day - 1, 10 * 60);
    add('patient_appointment_reminder_sends', {
      organization_id: clinicId,
      patient_appointment_id: id,
      patient_profile_id: patient.id,
      template: random.pick(['reminder', 'reminder', 'reminder', 'reminder', 'change_notification', 'cancellation']),
      ...outcome,
      sent_at: outcome.status === 'sent' ? at : null,
      created_at: at,
    });
  }
};
