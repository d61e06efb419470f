/*
 * Finds the rows of the planned tables whose created_at is exactly calendar.now and gives them an
 * earlier moment, derived from the id of their treatment or appointment. The rows themselves stay
 * as they are; just the returned groups carry the new times. A treatment, its teeth and its
 * appointments share one group, and status events follow in a second one 90 minutes after the
 * booking.
 */
import type { Calendar } from '../sampleClinics/calendar.ts';
import type { AnyRow } from '../store/anyRow.ts';
import type { Rows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';
import { numberOf } from './historyAuthors.ts';
import { type Moment, PLANNED_AT_ONCE } from './historyMoments.ts';
import { openDay } from './openDay.ts';

const SPREAD_DAYS = 18;

/** Spreads bookings that were all made up at one moment over the days on which people would have made them. */
export const spreadBookings = (
  { sqlite }: Store,
  rows: Pick<Rows, 'read'>,
  calendar: Calendar,
): { at: string; moments: Moment[] }[] => {
  const groups = new Map<string, { at: string; moments: Moment[] }>();
  for (const table of PLANNED_AT_ONCE) {
    const ids = sqlite
      .prepare<[string], string>(`select id from ${table} where created_at = ?`)
      .pluck()
      .all(calendar.now);
    for (const id of ids) {
      const row = rows.read(table, id) as AnyRow;
      const appointment = rows.read('patient_appointments', String(row.patient_appointment_id)) as AnyRow | undefined;
      const story = String((appointment ?? row).treatment_id ?? (appointment ?? row).id);
      const number = numberOf(story);
      // With number 256, 256 % 18 is 4, so day -5 is asked for, and 256 % 340 adds 256 minutes to
      // 10:00, which gives 14:16. Rows of one story have the same number and so the same moment.
      const day = openDay(calendar, -1 - (number % SPREAD_DAYS));
      const plannedAt = calendar.past(day, 10 * 60 + (number % 340));
      const patient = rows.read('patient_profiles', String((appointment ?? row).patient_profile_id));
      const isNewer = String(patient?.created_at ?? '') > plannedAt;
      // Cancelled only now, but booked earlier: that is told at its own time.
      const isTold = appointment && appointment.created_at !== calendar.now;
      // Nobody can be booked before their profile exists, so a newer patient's booking comes ten
      // minutes after the profile.
      const spreadAt = isNewer ? calendar.after(patient?.created_at ?? '', 10) : plannedAt;
      const bookedAt = isTold ? String(appointment.created_at) : spreadAt;
      const at = appointment ? calendar.after(bookedAt, 90) : bookedAt;
      const key = `${story}/${appointment ? 'then' : 'first'}`;
      // The first row of a group sets its time; later rows with the same key take that time over.
      const group = groups.get(key) ?? { at, moments: [] };
      groups.set(key, group);
      group.moments.push({ table, id, isEnd: false });
    }
  }
  return [...groups.values()];
};
