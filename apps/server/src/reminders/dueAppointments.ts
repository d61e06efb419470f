import { HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { perStore } from '../store/perStore.ts';

type Appointment = StoredRow<'patient_appointments'>;

/** Patients are reminded a week before at most, even if the clinic wants it earlier. */
const LONGEST_LEAD_HOURS = 7 * 24;

/**
 * Appointments ahead of which the patient may have to be reminded: those of which the last message didn't do so already.
 * The query runs twice a minute, and has an index of its own, `patient_appointments_ahead`, without those that were
 * finished or cancelled.
 */
export const dueAppointments = perStore(({ sqlite }) => {
  const select = sqlite.prepare<{ from: string; after: string; until: string; count: number }, Appointment>(`
    select * from patient_appointments as appointment
    where coalesce(status, 'scheduled') = 'scheduled' and (starts_at, id) > (@from, @after) and starts_at <= @until
      and not coalesce((
        select reminds = 1 and starts_at = appointment.starts_at from reminder_log
        where patient_appointment_id = appointment.id and patient_profile_id = appointment.patient_profile_id
          and status in ('sent', 'failed')
        order by id desc limit 1
      ), 0)
      and not exists (
        select 1 from appointment_changes
        where patient_appointment_id = appointment.id and patient_profile_id = appointment.patient_profile_id
      )
    order by starts_at, id limit @count
  `);
  const longestLead = sqlite
    .prepare<[], number | null>('select max(reminders_lead_hours) from organization_preferences')
    .pluck();

  return {
    /** Pages through the appointments after `now`, the nearest first (keyset paging). */
    from: (now: Date) => {
      const hours = Math.min(LONGEST_LEAD_HOURS, Math.max(24, longestLead.get() ?? 0));
      const until = new Date(now.getTime() + hours * HOUR_MS).toISOString();
      let from = new Date(now.getTime() + 1).toISOString();
      let after = '';
      return {
        next: (count: number): Appointment[] => {
          const found = select.all({ from, after, until, count });
          const last = found.at(-1);
          if (last) [from, after] = [last.starts_at ?? '', last.id];
          return found;
        },
      };
    },
  };
});
