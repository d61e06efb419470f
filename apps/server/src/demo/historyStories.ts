/*
 * Invents a few weeks of edits for a clinic by working backwards: the current row is the end of a
 * story, and what it looked like earlier is made up. Each helper picks a fitting row, pushes one
 * or two stories, and does nothing if no row fits. Where a row began differently, the helper also
 * puts the old values into firstVersions, so that the row's first entry in the history agrees with
 * the later change. Most stories carry changes that are merely told, but the deleted payment
 * carries writes that are really made. The stories are returned oldest first.
 */
import { WEEK_MS } from '@quorvelane/domain/durations';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import type { Calendar } from '../sampleClinics/calendar.ts';
import type { AnyRow } from '../store/anyRow.ts';
import type { Rows } from '../store/rows.ts';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import type { Authors } from './historyAuthors.ts';
import { openDay } from './openDay.ts';

/**
 * The whole row on both sides of a change; without before the row was added.
 */
export type ToldChange = { table: TableName; before?: AnyRow; after?: AnyRow };

/** What one person did at once: changes to tell of, or ones that are really made. */
export type Story = { at: string; userId: string; changes?: readonly ToldChange[]; writes?: readonly RowChange[] };

type Setting = { rows: Rows; clinicId: string; calendar: Calendar; authors: Authors };

/**
 * Both parts belong together: a story whose before differs from the current row needs the same
 * values here, or the row would be added with values that it got only later.
 */
export type Stories = {
  stories: Story[];
  /** What was different in a row at first, by the row's id. */
  firstVersions: Map<string, Omit<AnyRow, 'id'>>;
};

/**
 * In minutes, as calendar.past takes them.
 */
const HOUR = 60;
/** Only so many of the newest patients are looked at: a large clinic has more than are needed. */
const CHOICE = 400;

/** What happened in the last weeks beside new rows. It ends in the data that there is. */
export const makeUpStories = ({ rows, clinicId, calendar, authors }: Setting): Stories => {
  const organization_id = clinicId;
  const stories: Story[] = [];
  const firstVersions = new Map<string, Omit<AnyRow, 'id'>>();
  const { owner } = authors;

  const at = (day: number, minutes: number) => calendar.past(openDay(calendar, day), minutes);
  const tell = (story: Story) => void stories.push(story);
  // Both sides start from the row as it is now. Without `now`, the story ends in exactly the
  // current data.
  const change = <T extends TableName>(
    table: T,
    row: StoredRow<T>,
    was: Partial<StoredRow<T>>,
    now: Partial<StoredRow<T>> = {},
  ): ToldChange => ({ table, before: { ...row, ...was } as AnyRow, after: { ...row, ...now } as AnyRow });

  const lowerPrices = () => {
    const [service] = rows
      .find('treatment_type_organization_customizations', { organization_id, archived: 0 })
      .filter(({ amount }) => Number(amount) >= 100);
    if (service) {
      // A fifth more, rounded up to the next ten: a price of 130 gives 156 and so 160. The row
      // keeps 130, and the history tells that it came down from 160.
      const was = { amount: Math.ceil((Number(service.amount) * 1.2) / 10) * 10 };
      firstVersions.set(service.id, was);
      const changes = [change('treatment_type_organization_customizations', service, was)];
      tell({ at: at(-1, 11 * HOUR), userId: owner, changes });
    }
  };

  // Newest first, so that the stories fall on patients whose own beginnings are recent.
  const patients = rows
    .find('patient_profiles', { organization_id, archived_at: null })
    .sort((a, b) => (String(a.created_at) < String(b.created_at) ? 1 : -1))
    .slice(0, CHOICE);
  const appointmentsOf = (patient: StoredRow<'patient_profiles'>) =>
    rows.find('patient_appointments', { patient_profile_id: patient.id });

  /** Moves an appointment a week earlier and to another chair, soon after it was booked. */
  const moveAppointment = (status: string) => {
    const chairs = rows.find('chairs', { organization_id, archived_at: null });
    // Booked within the last 30 days, and more than an hour ago, so that the move 20 minutes after
    // the booking still lies in the past.
    const isSettled = ({ created_at }: StoredRow<'patient_appointments'>) =>
      String(created_at) > calendar.at(-30, 0) && calendar.after(created_at ?? '', 60) < calendar.now;
    const recent = patients
      .flatMap(appointmentsOf)
      .filter((row) => row.status === status && row.assigned_chair_id && isSettled(row))
      .sort((a, b) => (String(a.created_at) < String(b.created_at) ? 1 : -1));
    // A row can have one first version; a second story about it would overwrite the first.
    const appointment = recent.find(({ id }) => !firstVersions.has(id));
    const other = chairs.find(({ id }) => id !== appointment?.assigned_chair_id);
    if (!appointment || !other) return;
    // The current time is the result of the move, so the time before it lies a week later.
    const later = (instant: string | null) => new Date(Date.parse(instant ?? '') + WEEK_MS).toISOString();
    const was = {
      starts_at: later(appointment.starts_at),
      ends_at: later(appointment.ends_at),
      assigned_chair_id: other.id,
    };
    // Both sides say scheduled, even for an appointment that is cancelled by now. Otherwise the
    // move would seem to cancel it too; the cancellation is told by its status event.
    const first = { status: 'scheduled', canceled_at: null };
    firstVersions.set(appointment.id, was);
    tell({
      at: calendar.after(appointment.created_at ?? '', 20),
      userId: authors.atTheDesk(appointment.id),
      changes: [change('patient_appointments', appointment, { ...was, ...first }, first)],
    });
  };

  /** A payment for three treatments, which is deleted since it was another patient's. */
  const deletePayment = () => {
    // The first patient with at least three treatments gets the payment, and the search ends
    // there. If nobody has three, there is no payment.
    for (const patient of patients) {
      const treatments = rows.find('treatments', { patient_profile_id: patient.id }).slice(0, 3);
      if (treatments.length < 3) continue;
      const takenAt = at(-1, 12 * HOUR + 10);
      const written = { organization_id, created_at: takenAt, updated_at: takenAt };
      const userId = authors.atTheDesk(patient.id);
      const [member] = rows.find('user_organization_associations', { organization_id, user_id: userId });
      const created_by_member_id = member?.id ?? null;
      // Derived from the clinic, so the ids are the same each time for one clinic.
      const groupId = stableId('demo-history', clinicId, 'payment');
      const group = { ...written, id: groupId, kind: 'patient_payment', notes: null, created_by_member_id };
      // One part for each treatment, with amounts of 20, 30 and 40 in the currency of that
      // treatment.
      const parts = treatments.map(
        ({ id, currency }, index): AnyRow => ({
          ...written,
          id: stableId('demo-history', clinicId, 'payment', String(index)),
          kind: 'paid_by_patient_to_organization',
          amount: 10 * (index + 2),
          currency,
          paid_at: takenAt,
          patient_profile_id: patient.id,
          treatment_id: id,
          payment_group_id: groupId,
          created_by_member_id,
        }),
      );
      // The group comes before its transactions, since they refer to it by payment_group_id.
      const writes = [
        { table: 'payment_groups', id: groupId, row: group },
        ...parts.map((row) => ({ table: 'transactions', id: row.id, row })),
      ] as RowChange[];
      tell({ at: takenAt, userId, writes });
      // A null row deletes. The order is reversed so that the transactions go before the group
      // that they name. These are real writes because nothing of the payment is left in the data
      // to tell of.
      tell({
        at: calendar.after(takenAt, 25),
        userId: owner,
        writes: writes.map((write) => ({ ...write, row: null })).reverse(),
      });
      return;
    }
  };

  const rewriteNote = () => {
    const noted = patients.find(({ note }) => note);
    if (!noted) return;
    // The note has three versions: this one at first, `then` from day -4 on, and the current one
    // since day -1. Both older ones extend the current note, so the last change just takes a
    // sentence away.
    const first = { note: `${noted.note}، يُسأل عن أدويته في الزيارة القادمة` };
    const then = { note: `${noted.note}، ويفضّل المواعيد الصباحية` };
    firstVersions.set(noted.id, first);
    const userId = authors.atTheDesk(noted.id);
    tell({ at: at(-4, 10 * HOUR + 20), userId, changes: [change('patient_profiles', noted, first, then)] });
    tell({ at: at(-1, 13 * HOUR + 5), userId: owner, changes: [change('patient_profiles', noted, then)] });
  };

  const archiveAndBringBack = () => {
    // From the middle of the list, index 200 of 400; an empty list gives undefined and ends it
    // here.
    const patient = patients[Math.floor(patients.length / 2)];
    if (!patient) return;
    const archivedAt = at(-5, 14 * HOUR + 30);
    const archived = { archived_at: archivedAt };
    const userId = authors.atTheDesk(patient.id);
    tell({ at: archivedAt, userId, changes: [change('patient_profiles', patient, {}, archived)] });
    // The patient was not archived at first and isn't now, so this needs no first version.
    tell({ at: at(-1, 10 * HOUR + 40), userId: owner, changes: [change('patient_profiles', patient, archived)] });
  };

  lowerPrices();
  moveAppointment('cancelled');
  moveAppointment('scheduled');
  deletePayment();
  rewriteNote();
  archiveAndBringBack();
  // ISO instants sort as text in the order of time.
  return { stories: stories.sort((a, b) => (a.at < b.at ? -1 : 1)), firstVersions };
};
