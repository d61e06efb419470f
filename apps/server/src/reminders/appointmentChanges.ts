import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { AnyRow } from '../store/anyRow.ts';
import { perStore } from '../store/perStore.ts';
import type { Store } from '../store/store.ts';
import type { WrittenRow } from '../sync/otherCurrencyAmounts.ts';

/** The patient knows what has held for so long. When a booking is corrected sooner, they are still at the desk. */
export const QUIET_MS = 2 * MINUTE_MS;

/** An appointment that was moved, cancelled, restored, deleted or given to another patient, as one of them knew it. */
export type AppointmentChange = {
  patient_appointment_id: string;
  patient_profile_id: string;
  /** The start that the patient knew; empty if the appointment was only just booked for them, or given to them. */
  starts_at: string;
  was_cancelled: 0 | 1;
  /** When it was changed last. */
  changed_at: string;
};

/** The changes of which patients may have to be told. They are kept here, so that a restart loses none. */
export const appointmentChanges = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<AppointmentChange>(`
    insert into appointment_changes values (
      @patient_appointment_id, @patient_profile_id, @starts_at, @was_cancelled, @changed_at
    )
    on conflict do update set
      changed_at = excluded.changed_at,
      was_cancelled = iif(starts_at = '', excluded.was_cancelled, was_cancelled),
      starts_at = iif(starts_at = '', excluded.starts_at, starts_at)
  `);
  const selectOne = sqlite.prepare<[string, string], AppointmentChange>(
    'select * from appointment_changes where patient_appointment_id = ? and patient_profile_id = ?',
  );
  const select = sqlite.prepare<[string, string, string, string, number], AppointmentChange>(`
    select * from appointment_changes
    where changed_at <= ? and (changed_at, patient_appointment_id, patient_profile_id) > (?, ?, ?)
    order by changed_at, patient_appointment_id, patient_profile_id limit ?
  `);
  const remove = sqlite.prepare<AppointmentChange>(`
    delete from appointment_changes where patient_appointment_id = @patient_appointment_id
      and patient_profile_id = @patient_profile_id and changed_at = @changed_at
  `);
  const removeAll = sqlite.prepare('delete from appointment_changes');
  return {
    /** Notes a change. If an earlier one is noted already, what the patient knew before that one stays. */
    note: (change: AppointmentChange) => void insert.run(change),
    of: (appointmentId: string, patientId: string) => selectOne.get(appointmentId, patientId),
    /** Pages through the appointments that were last changed until then, the oldest change first (keyset paging). */
    until: (changedAt: string) => {
      let [after, id, patientId] = ['', '', ''];
      return {
        next: (count: number): AppointmentChange[] => {
          const found = select.all(changedAt, after, id, patientId, count);
          const last = found.at(-1);
          if (last) [after, id, patientId] = [last.changed_at, last.patient_appointment_id, last.patient_profile_id];
          return found;
        },
      };
    },
    /** Keeps the appointment if it was changed again meanwhile. */
    remove: (change: AppointmentChange) => void remove.run(change),
    removeAll: () => void removeAll.run(),
  };
});

/** What a patient is told of an appointment; neither the doctor nor the chair. */
const newsOf = (row: AnyRow | undefined) =>
  row && JSON.stringify([row.patient_profile_id, row.starts_at, row.status === 'cancelled']);

/** Devices may tell hours later what they changed, so their own times say how long something held. */
const heldLong = (since: unknown, until: unknown): boolean =>
  // A colleague's clock may be slow.
  !since || Math.abs(Date.parse(String(until)) - Date.parse(String(since))) > QUIET_MS;

/** Notes which of the written rows are news, and for whom: only appointments that are, or were, ahead. */
export const noteAppointmentChanges = (store: Store, written: Iterable<WrittenRow>): void => {
  const at = new Date().toISOString();
  for (const { table, before, after } of written) {
    if (table !== 'patient_appointments' || !before || newsOf(before) === newsOf(after)) continue;
    if (![before, after].some((row) => String(row?.starts_at ?? '') > at)) continue;
    const changes = appointmentChanges(store);
    const [id, formerId] = [String(before.id), String(before.patient_profile_id ?? '')];
    const patientId = String(after?.patient_profile_id ?? '');
    if (formerId && before.starts_at) {
      const since = changes.of(id, formerId) ? before.updated_at : before.created_at;
      changes.note({
        patient_appointment_id: id,
        patient_profile_id: formerId,
        starts_at: heldLong(since, after?.updated_at ?? at) ? String(before.starts_at) : '',
        was_cancelled: before.status === 'cancelled' ? 1 : 0,
        changed_at: at,
      });
    }
    // They hear of it as of a booking. But they may have had it before, and read that it was cancelled.
    if (patientId && patientId !== formerId) {
      changes.note({
        patient_appointment_id: id,
        patient_profile_id: patientId,
        starts_at: '',
        was_cancelled: 0,
        changed_at: at,
      });
    }
  }
};
