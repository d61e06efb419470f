/*
 * Runs the appointment writes against a test database and reads back both the stored row and the
 * status history. `book` creates the appointment, then `edit` or one of the submit functions
 * changes it. The tests fix which changes touch the status, which leave an entry in the history,
 * and which are refused.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { type AppointmentValues, formValuesToAppointment } from '../form/appointmentValues';
import { TOO_LONG_ERROR } from '../longestTimes';
import { APPOINTMENT_GONE_ERROR } from './appointmentGoneError';
import { deleteAppointment } from './deleteAppointment';
import { submitAppointment } from './submitAppointment';
import { submitAppointmentStatusChange } from './submitAppointmentStatusChange';
import { submitAppointmentTimeChange } from './submitAppointmentTimeChange';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
// Opened anew before each test, because `appointment` and `events` read without a filter.
beforeEach(async () => {
  ({ db } = await openTestDatabase());
});

const DAY_HOURS = 24;
/** An hour's visit, so many hours from now. */
const inHours = (hours: number) => ({
  starts_at: new Date(Date.now() + hours * HOUR_MS).toISOString(),
  ends_at: new Date(Date.now() + (hours + 1) * HOUR_MS).toISOString(),
});

/**
 * Takes the first row it finds, which is enough as long as a test books a single appointment.
 */
const appointment = () => db.selectFrom('patient_appointments').selectAll().executeTakeFirstOrThrow();
const events = () =>
  db
    .selectFrom('patient_appointment_status_events')
    .select(['from_status', 'to_status', 'reason', 'changed_by_member_id'])
    .execute();

/**
 * `values` go over the defaults of an empty form, so a test can also book with a status or a past
 * time.
 */
const book = async (values: Partial<AppointmentValues> = {}) => {
  const { appointmentId } = await submitAppointment(db, {
    appointmentValues: { ...formValuesToAppointment({ patient_profile_id: 'samer' }), ...values },
  });
  return appointmentId;
};
/**
 * Hands over only the changed fields, with a fixed member as the author that the history should
 * name.
 */
const edit = (existingId: string, appointmentValues: Partial<AppointmentValues>) =>
  submitAppointment(db, { appointmentValues, existingId, changedByMemberId: 'lina' });

it('books an appointment, with no entry in its history', async () => {
  // The spaces around the note are there to be trimmed.
  const id = await book({ notes: '  جلسة أولى ', ...inHours(2) });
  const stored = await appointment();
  expect(stored).toMatchObject({ id, patient_profile_id: 'samer', notes: 'جلسة أولى', status: 'scheduled' });
  expect(stored.created_at).toBe(stored.updated_at);
  expect(await events()).toEqual([]);
});

/**
 * Computed once, when the module loads, so that the cases and their expectations share the same
 * moments. The visit began 24 hours ago and ended 23 hours ago.
 */
const yesterday = inHours(-DAY_HOURS);
// Each row holds the case's name, the booked values, the edit, the columns expected afterwards,
// and the statuses that the edit left behind. Only the finished appointment that moves to tomorrow
// leaves one. Writing `Z` as `+00:00` changes the text but not the moment, so it must not count as
// a move.
it.each<[string, Partial<AppointmentValues>, Partial<AppointmentValues>, Partial<AppointmentValues>, string[]]>([
  ['writes only what is handed over', { notes: 'قديمة' }, { assigned_chair_id: 'two' }, { notes: 'قديمة' }, []],
  ['empties a note', { notes: 'دفعة أولى' }, { notes: '' }, { notes: null }, []],
  [
    'leaves who waited yesterday waiting when only the note changes',
    { ...yesterday, status: 'checked_in' },
    { notes: 'تأخر' },
    { status: 'checked_in' },
    [],
  ],
  [
    'sees the same moments in another form',
    { ...yesterday, status: 'checked_in' },
    {
      starts_at: yesterday.starts_at.replace('Z', '+00:00'),
      ends_at: yesterday.ends_at.replace('Z', '+00:00'),
    },
    { status: 'checked_in' },
    [],
  ],
  [
    'makes a finished appointment that moves to tomorrow a scheduled one',
    { ...yesterday, status: 'completed' },
    inHours(DAY_HOURS),
    { status: 'scheduled' },
    ['completed'],
  ],
  [
    'leaves a cancelled appointment cancelled when it moves',
    { ...yesterday, status: 'cancelled', canceled_at: yesterday.starts_at },
    inHours(DAY_HOURS),
    { status: 'cancelled', canceled_at: yesterday.starts_at },
    [],
  ],
  [
    'changes neither status nor cancellation itself',
    { status: 'checked_in' },
    { status: 'cancelled', canceled_at: yesterday.starts_at },
    { status: 'checked_in', canceled_at: null },
    [],
  ],
])('an edit %s', async (_, before, changes, after, left) => {
  await edit(await book(before), changes);
  // Compares only the columns that the case names.
  expect(await appointment()).toMatchObject(after);
  // An empty `left` means no entry at all, so booking with a status such as `checked_in` leaves
  // none either.
  expect(await events()).toEqual(
    left.map((from_status) => ({
      from_status,
      to_status: 'scheduled',
      reason: null,
      changed_by_member_id: 'lina',
    })),
  );
});

it('refuses to resize an appointment to more than a day', async () => {
  const { starts_at } = inHours(2);
  // This second call of `inHours` reads the clock again; `starts_at` goes over its start, so that
  // the booking begins exactly where `pullTo` counts from.
  const appointmentId = await book({ ...inHours(2), starts_at });
  const pullTo = (hours: number) =>
    submitAppointmentTimeChange(db, {
      appointmentId,
      change: { part: 'end', to: new Date(Date.parse(starts_at) + hours * HOUR_MS) },
    });
  // Exactly 24 hours are still accepted; 25 are refused.
  await pullTo(DAY_HOURS);
  await expect(pullTo(DAY_HOURS + 1)).rejects.toThrow(TOO_LONG_ERROR);
});

it('changes the stored status, not the one that is shown, so that no appointment is both cancelled and waiting', async () => {
  const appointmentId = await book();
  // The type of `toStatus` is taken from the function under test, so the helper accepts the same
  // statuses.
  const change = (toStatus: Parameters<typeof submitAppointmentStatusChange>[1]['toStatus']) =>
    submitAppointmentStatusChange(db, { appointmentId, toStatus, changedByMemberId: 'lina' });
  await change('cancelled');
  // The cancellation and the row's last update carry the same time.
  const { canceled_at, updated_at } = await appointment();
  expect(canceled_at).toBe(updated_at);
  // A colleague has cancelled it as well.
  await change('cancelled');
  // A repeated cancellation keeps the time of the first.
  expect(await appointment()).toMatchObject({ canceled_at });
  // A menu that was open before still offers this.
  await change('checked_in');
  // Leaving `cancelled` must also clear `canceled_at`, or the row would be cancelled and waiting
  // at once. The three changes give two entries, as the repeated one changed nothing.
  expect(await appointment()).toMatchObject({ status: 'checked_in', canceled_at: null });
  expect((await events()).map(({ from_status, to_status }) => [from_status, to_status])).toEqual([
    ['scheduled', 'cancelled'],
    ['cancelled', 'checked_in'],
  ]);
});

it('keeps the history of a deleted appointment', async () => {
  const appointmentId = await book();
  // Gives the history its one entry, since booking writes none; that entry must outlast the row.
  // The author is left out here, so it is optional.
  await submitAppointmentStatusChange(db, { appointmentId, toStatus: 'checked_in' });
  await deleteAppointment(db, appointmentId);
  expect(await events()).toHaveLength(1);
});

it('reports that an appointment is gone', async () => {
  const appointmentId = await book();
  await deleteAppointment(db, appointmentId);
  // An edit and a status change must both reject, rather than pass quietly when there is no row
  // left to update.
  await expect(edit(appointmentId, { notes: 'ملاحظة' })).rejects.toThrow(APPOINTMENT_GONE_ERROR);
  await expect(submitAppointmentStatusChange(db, { appointmentId, toStatus: 'completed' })).rejects.toThrow(
    APPOINTMENT_GONE_ERROR,
  );
});
