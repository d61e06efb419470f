/*
 * Drives `sendReminders` against a real store with a faked date, and reads from the log and the
 * outbox what patients were told. In the large table each line of a story sets the clock, runs one
 * of `acts` and then a look, and `written` shortens the log to strings that can be compared. The
 * tests after it cover wording, time zones, channels, failures and the daily limits. `services`
 * and `folder` are shared and made anew for each test; `restart` and `restoreServer` replace
 * `services` midway, so helpers must read the variable when they are called and never keep a copy.
 */
import { mkdtempSync, renameSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { COPIED_AT } from '../restore/copyServer.ts';
import { formerServerOf } from '../restore/formerServer.ts';
import { makeServices, type Services } from '../services.ts';
import { signUpsOf } from '../signUps/signUps.ts';
import { applyChange } from '../sync/applyChange.ts';
import { dailyLimitsOf } from './dailyLimits.ts';
import { reminderLog } from './reminderLog.ts';
import { sendReminders } from './sendReminders.ts';

const CLINIC = 'clinic';
const PATIENT = 'samer';
/**
 * One id serves as the member who is away, as the association that has working hours, and as the
 * member a visit is assigned to. The three must agree, or her absence would not touch her visits.
 */
const DOCTOR = 'salma';

let folder: string;
let services: Services;
beforeEach(() => {
  // Timers and promises stay real, so that whatever `sendReminders` awaits goes on by itself; only
  // the date stands still until a test sets it.
  vi.useFakeTimers({ toFake: ['Date'] });
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-reminders-'));
  // Without the settings for mail and a gateway, messages end in the outbox of these services,
  // where the tests read them.
  services = makeServices(folder, () => 'http://localhost');
  // SQLite then doesn't wait for the disk at each commit. A power cut could cost data, which
  // doesn't matter in a folder that is thrown away. It holds for this connection only, so not
  // after `restart`.
  services.store.sqlite.pragma('synchronous = OFF');
  write('organizations', CLINIC, { name: 'عيادة الأمل', country: 'SY', timezone: 'Asia/Damascus', simulation: 'none' });
  write('organization_preferences', 'preferences', { organization_id: CLINIC, reminders_enabled: 1 });
  // The first number gets no messages and the second does, so the server has to look past the
  // first. The second is stored as `samer-1`, the row that `losePhone` and `getPhone` change.
  addPatient(PATIENT, ['+963112284190', '+963944120365']);
});
afterEach(() => {
  vi.useRealTimers();
  // The database file lies in the folder, so the store lets go of it before the folder is removed.
  services.store.close();
  rmSync(folder, { recursive: true });
});

/** The times that a device gives to a new row. */
const addedAt = (time = new Date().toISOString()) => ({ created_at: time, updated_at: time });

/** Changes some columns of a row, as a device does. */
const write = <T extends TableName>(table: T, id: string, values: Partial<StoredRow<T>>) =>
  applyChange(services, null, {
    table,
    id,
    row: { ...services.rows.read(table, id), ...values } as Partial<StoredRow<T>>,
  });

/**
 * Earlier than all the stories in March, so consent holds from their start unless `optOut` comes
 * in between. It also serves as a date of long ago for other columns.
 */
const AGREED = '2026-01-01T09:00:00.000Z';
const addPatient = (id: string, phones: string[], values: Partial<StoredRow<'patient_profiles'>> = {}) => {
  const person = { first_name: 'سامر', last_name: 'عيد', gender: 'm', agreed_to_reminders_at: AGREED };
  write('patient_profiles', id, { organization_id: CLINIC, ...person, ...values });
  for (const [order, value] of phones.entries()) {
    // `order_key` becomes a0, a1 and so on, which keeps the numbers in the order of the array when
    // the first usable one is sought. The row's id is built from the same index.
    write('patient_phone_numbers', `${id}-${order}`, { patient_profile_id: id, value, order_key: `a${order}` });
  }
};

/** "10 14:30" is that day of March 2026 in Damascus, which is three hours ahead all year. */
const instant = (moment: string) => {
  // Padded because "2026-03-9T12:00" is no valid ISO time. "10 14:30" becomes
  // 2026-03-10T14:30:00+03:00 and comes back as 11:30 UTC, the form in which starts are stored.
  const [day = '', time] = moment.split(' ');
  return new Date(`2026-03-${day.padStart(2, '0')}T${time}:00+03:00`).toISOString();
};

/**
 * Left out or undefined, `bookedAt` means now by the faked clock. A time in the past stands for a
 * booking made on a device that had no network then.
 */
const book = (startsAt: string, id = 'visit', patient_profile_id = PATIENT, bookedAt?: string) =>
  write('patient_appointments', id, {
    patient_profile_id,
    starts_at: instant(startsAt),
    status: 'scheduled',
    ...addedAt(bookedAt),
  });
/**
 * `values` comes last, so a caller can replace the `updated_at` of now with an earlier one, as
 * `comeOnline` does for changes that reach the server late.
 */
const change = (values: Partial<StoredRow<'patient_appointments'>>) =>
  write('patient_appointments', 'visit', { updated_at: new Date().toISOString(), ...values });

/**
 * The stories name these by key. Each receives the rest of its line as one string, spaces
 * included, and those without a parameter ignore it; so `book` gets only the start here and takes
 * its defaults for visit and patient.
 */
const acts = {
  book,
  move: (to: string) => change({ starts_at: instant(to) }),
  // Sets the status and the time of cancelling together, and `restore` takes both back, so the row
  // never holds one without the other.
  cancel: () => change({ status: 'cancelled', canceled_at: new Date().toISOString() }),
  restore: () => change({ status: 'scheduled', canceled_at: null }),
  bookOther: (startsAt: string) => book(startsAt, 'other'),
  finish: () => change({ status: 'completed' }),
  // Touches the chair and the notes, but neither start, status nor patient: a change of the visit
  // that no patient needs to hear of.
  giveToOtherDoctor: () => change({ assigned_chair_id: 'two', notes: 'غيّر الطبيب' }),
  giveToOtherPatient: () => {
    // The other patient must exist, with consent and a mobile, before the visit points to her. Her
    // number differs from the first patient's, so the two don't share a daily limit.
    addPatient('rana', ['+963944120366']);
    change({ patient_profile_id: 'rana' });
  },
  giveBack: () => change({ patient_profile_id: PATIENT }),
  // A null row deletes the visit, unlike `cancel`, after which it can still be read. What the
  // patient must hear of it then has to come from what the server kept.
  remove: () => applyChange(services, null, { table: 'patient_appointments', id: 'visit', row: null }),
  switchOff: () => write('organization_preferences', 'preferences', { reminders_enabled: 0 }),
  switchOn: () => write('organization_preferences', 'preferences', { reminders_enabled: 1 }),
  // The story hands over text, such as "48", and the column holds a number.
  remindBefore: (hours: string) =>
    write('organization_preferences', 'preferences', { reminders_lead_hours: Number(hours) }),
  optOut: () => write('patient_profiles', PATIENT, { reminders_opted_out_at: new Date().toISOString() }),
  agree: () => write('patient_profiles', PATIENT, { agreed_to_reminders_at: new Date().toISOString() }),
  // Overwrites the mobile with a number that gets no messages, instead of deleting the row, so
  // `getPhone` can put the old value back.
  losePhone: () => write('patient_phone_numbers', `${PATIENT}-1`, { value: '+963112284191' }),
  getPhone: () => write('patient_phone_numbers', `${PATIENT}-1`, { value: '+963944120365' }),
  makeCopy: () => write('organizations', CLINIC, { simulation: 'copy' }),
  makeReviewed: () => write('organizations', CLINIC, { simulation: 'app_review' }),
  ban: () => write('organizations', CLINIC, { banned_at: new Date().toISOString() }),
  // Opens the same folder again. Whatever the server held only in memory is gone, so a story with
  // this act shows what is read from the database.
  restart: () => {
    services.store.close();
    services = makeServices(folder, () => 'http://localhost');
  },
  // The order matters: the mark is set first, so that it goes into the copy, and is deleted
  // afterwards, so that only the copy carries it. A server started from that file can tell by it
  // that it is a copy and since when. SQLite refuses to vacuum into a file that has content, so a
  // story can keep one copy only.
  keepCopy: () => {
    services.store.replace(COPIED_AT, new Date().toISOString());
    services.store.sqlite.exec(
      `vacuum into '${join(folder, 'copy.db')}'; delete from server_values where name = '${COPIED_AT}'`,
    );
  },
  // Puts the copy in the place of the database, so everything since `keepCopy` is forgotten, the
  // log included. The store is closed before the file is replaced, or the old connection would go
  // on with the old file.
  restoreServer: () => {
    services.store.close();
    renameSync(join(folder, 'copy.db'), join(folder, 'quorvelane.db'));
    services = makeServices(folder, () => 'http://localhost');
  },
  /** A device comes back that reached the former server then for the last time. */
  comeBack: (seenAt: string) => formerServerOf(services.store).noteSeen(new Date(instant(seenAt))),
  /** "10 13:00" closes the clinic, or keeps a doctor away, on that day of March from that hour on. */
  closeFrom: (from: string, member_id: string | null = null) =>
    write('member_blocked_times', 'closure', {
      organization_id: CLINIC,
      member_id,
      starts_at: instant(from),
      ends_at: instant(`${from.split(' ')[0]} 23:59`),
      ...addedAt(),
    }),
  /** As a day off is stored: by its date. */
  closeDay: (day: string, closedAt?: string) =>
    write('member_blocked_times', 'closure', {
      organization_id: CLINIC,
      starts_at: instant(`${day} 00:00`),
      ends_at: instant(`${day} 23:59`),
      start_date: `2026-03-${day}`,
      end_date: `2026-03-${Number(day) + 1}`,
      ...addedAt(closedAt),
    }),
  /** Closed the tenth at that time, and tells the server only now. */
  tellOfClosing: (closedAt: string) => acts.closeDay('10', instant(closedAt)),
  // The same closure as for the whole clinic, but with a member: it lasts from that hour until
  // 23:59 and concerns only visits assigned to her.
  sendAway: (from: string) => acts.closeFrom(from, DOCTOR),
  // All closures in the stories share the id "closure", so this lifts whichever was written last,
  // and a second one replaces the first instead of standing beside it.
  open: () => applyChange(services, null, { table: 'member_blocked_times', id: 'closure', row: null }),
  giveToDoctor: (doctor: string) => change({ assigned_organization_member_id: doctor }),
  /** "tuesday 09:00 14:00"; a clinic without any hours is always open. */
  setHours: (hours: string) => {
    const [day_of_week, starts_at, ends_at] = hours.split(' ');
    // With its fixed id the row is overwritten by a second `setHours`. So "09:00 14:00" followed
    // by "09:00 12:00" shortens the day, and a visit at noon falls out of it.
    write('organization_work_schedules', 'hours', {
      organization_id: CLINIC,
      day_of_week,
      starts_at: `${starts_at}:00`,
      ends_at: `${ends_at}:00`,
      ...addedAt(),
    } as Partial<StoredRow<'organization_work_schedules'>>);
  },
  /** The doctor works only on Wednesdays from now on. */
  setDoctorsHours: () => {
    // The tenth of March 2026 is a Tuesday, so with hours on Wednesdays only she doesn't work at
    // the time of the visit.
    const hours = { day_of_week: 'wednesday', starts_at: '09:00:00', ends_at: '14:00:00' } as const;
    write('user_organization_associations', DOCTOR, { organization_id: CLINIC });
    write('member_work_schedules', 'own hours', { organization_association_id: DOCTOR, ...hours, ...addedAt() });
  },
  /** Books at nine and moves at these times, on a device that tells the server only now. */
  comeOnline: (changes: string) => {
    // Splits "10 11:00, 09:01 10 12:00" into a booking for the tenth at 11:00 and moves, each with
    // the time of day on the first at which it was made, then the new start: here moved at 09:01
    // to the tenth at 12:00.
    const [booked = '', ...moves] = changes.split(', ');
    // The two undefined arguments keep the defaults, and the last one dates the booking to nine
    // o'clock on the first, whatever the server's clock says by now.
    book(booked, undefined, undefined, instant('1 09:00'));
    for (const move of moves) {
      const [time, ...to] = move.split(' ');
      // The device's own time replaces the time of arrival. By it the server can tell a correction
      // one minute after the booking from a move an hour and a half later, though both arrive at
      // once.
      change({ starts_at: instant(to.join(' ')), updated_at: instant(`1 ${time}`) });
    }
  },
  // Does nothing, as a look follows every act anyway; it lets a story move on in time.
  look: () => undefined,
};

type Act = keyof typeof acts;

/**
 * The log gives the newest first, so it is turned round to read in the order in which things were
 * told. It holds entries of this clinic only, at most 100.
 */
const entries = () => reminderLog(services.store).page(CLINIC, 0, 100).reverse();
/** "cancellation 10 12:00", with what kept it from being sent. */
const written = () =>
  entries().map(({ kind, status, starts_at }) => {
    // Adds the three hours of Damascus and then reads the UTC text as if it were the wall clock: a
    // start at 09:00 UTC gives "12:00". `Number` drops the zero of "09", so days look as they do
    // in the stories.
    const wall = new Date(Date.parse(starts_at) + 3 * HOUR_MS).toISOString();
    const about = `${kind} ${Number(wall.slice(8, 10))} ${wall.slice(11, 16)}`;
    return status === 'sent' ? about : `${about}: ${status}`;
  });

/**
 * Many stories book this one visit, whose reminder falls due 24 hours before, on the ninth at
 * 12:00; at 11:59 nothing may go out. Who books later than that is told two minutes after booking:
 * booked at 20:00, nothing at 20:01, told at 20:02.
 */
const REMINDER = 'reminder 10 12:00';

/** After each act the server looks for what is due. */
it.each<[string, string[], string[]]>([
  ['one day before', ['1 09:00 book 10 12:00', '9 11:59 look', '9 12:00 look', '9 12:01 look'], [REMINDER]],
  ['not earlier', ['1 09:00 book 10 12:00', '9 11:59 look'], []],
  ['two days before', ['1 09:00 remindBefore 48', '1 09:00 book 10 12:00', '8 12:00 look'], [REMINDER]],
  [
    'no second time when the clinic reminds later from then on',
    ['1 09:00 remindBefore 48', '1 09:00 book 10 12:00', '8 12:00 look', '8 13:00 remindBefore 24', '9 12:00 look'],
    [REMINDER],
  ],
  ['late after a rest of the server', ['1 09:00 book 10 12:00', '10 11:00 restart', '10 11:01 look'], [REMINDER]],
  [
    'nobody again whom the former server has told after its copy, but whoever was due later',
    [
      '1 09:00 book 10 12:00',
      '8 03:00 keepCopy',
      '9 12:00 look',
      '9 16:00 restoreServer',
      '9 16:01 comeBack 9 13:00',
      '9 16:05 comeBack 9 11:00',
      '9 16:11 look',
      '9 16:12 bookOther 10 14:00',
      '9 16:14 look',
    ],
    [`${REMINDER}: skipped_put_back`, 'reminder 10 14:00'],
  ],
  [
    'who was due when the server was lost, once its devices have said so',
    [
      '1 09:00 book 10 12:00',
      '8 03:00 keepCopy',
      '9 16:00 restoreServer',
      '9 16:01 comeBack 9 11:00',
      '9 16:10 look',
      '9 16:11 look',
    ],
    [`${REMINDER}: skipped_put_back`, REMINDER],
  ],
  [
    'who was due while the server was away, also when its devices tell again after its next start',
    [
      '1 09:00 book 10 12:00',
      '8 03:00 keepCopy',
      '9 16:00 restoreServer',
      '9 16:01 comeBack 9 11:00',
      '9 16:05 restart',
      '9 16:05 comeBack 9 16:04',
      '9 16:11 look',
    ],
    [`${REMINDER}: skipped_put_back`, REMINDER],
  ],
  ['nothing that has begun', ['1 09:00 book 10 12:00', '10 12:00 look', '10 12:10 look'], []],
  ['nobody who has only just booked', ['9 20:00 book 10 12:00', '9 20:01 look'], []],
  ['who has booked late, two minutes after that', ['9 20:00 book 10 12:00', '9 20:02 look'], [REMINDER]],
  ['nobody who books for the next three hours', ['10 09:00 book 10 12:00', '10 11:00 look'], []],
  ['who books for a little later', ['10 08:59 book 10 12:00', '10 09:01 look'], [REMINDER]],
  ['nobody of a booking that is taken back', ['9 20:00 book 10 12:00', '9 20:01 remove', '9 20:03 look'], []],
  ['nobody who has come', ['1 09:00 book 10 12:00', '9 11:00 finish', '9 12:00 look'], []],
  [
    'who has an appointment already when the clinic switches messages on',
    ['1 09:00 switchOff', '1 09:00 book 10 12:00', '9 15:00 look', '9 16:00 switchOn'],
    [REMINDER],
  ],

  [
    'the new time of what was moved twice, once, and that is the reminder',
    [
      '1 09:00 book 10 12:00',
      '9 11:00 move 10 15:00',
      '9 11:01 move 10 11:00',
      '9 11:02 look',
      '9 11:03 look',
      '9 18:00 look',
    ],
    ['change_notification 10 11:00'],
  ],
  [
    'the new time long before, and again as a reminder',
    ['1 09:00 book 10 12:00', '2 09:00 move 12 12:00', '2 09:02 look', '11 11:59 look', '11 12:00 look'],
    ['change_notification 12 12:00', 'reminder 12 12:00'],
  ],
  [
    'nothing of an appointment that was dragged to a wrong day and back',
    [
      '1 09:00 book 10 12:00',
      '9 13:00 look',
      '9 14:00 move 11 12:00',
      '9 14:01 move 10 12:00',
      '9 14:03 look',
      '9 18:00 look',
    ],
    [REMINDER],
  ],
  [
    'the right time again when it was dragged back too late',
    ['1 09:00 book 10 12:00', '2 14:00 move 11 12:00', '2 14:02 look', '2 14:03 move 10 12:00', '2 14:05 look'],
    ['change_notification 11 12:00', 'change_notification 10 12:00'],
  ],
  ['nothing of another doctor', ['1 09:00 book 10 12:00', '2 09:00 giveToOtherDoctor', '2 09:02 look'], []],
  [
    'no reminder while a change is fresh',
    ['1 09:00 book 10 12:00', '9 11:59 move 10 13:00', '9 13:00 move 10 14:00', '9 13:01 look'],
    [],
  ],
  [
    'what became of it after a restart in between',
    ['1 09:00 book 10 12:00', '2 09:00 move 12 12:00', '2 09:01 restart', '2 12:00 look'],
    ['change_notification 12 12:00'],
  ],
  [
    'a cancellation with the time that the patient knows, and that it holds again',
    [
      '1 09:00 book 10 12:00',
      '2 09:00 move 11 12:00',
      '2 09:01 cancel',
      '2 09:03 look',
      '2 10:00 restore',
      '2 10:02 look',
    ],
    ['cancellation 10 12:00', 'change_notification 11 12:00'],
  ],
  [
    'that it stands after all, when it was given to another patient by mistake and back',
    [
      '1 09:00 book 10 12:00',
      '9 12:00 look',
      '9 13:00 giveToOtherPatient',
      '9 13:02 look',
      '9 14:00 giveBack',
      '9 14:02 look',
      '9 18:00 look',
    ],
    [REMINDER, 'cancellation 10 12:00', REMINDER, 'cancellation 10 12:00', 'change_notification 10 12:00'],
  ],
  [
    'the same long before, and reminds then',
    [
      '1 09:00 book 10 12:00',
      '2 09:00 move 10 13:00',
      '2 09:02 look',
      '3 09:00 giveToOtherPatient',
      '3 09:02 look',
      '3 10:00 giveBack',
      '3 10:02 look',
      '9 13:00 look',
    ],
    ['change_notification 10 13:00', 'cancellation 10 13:00', 'change_notification 10 13:00', 'reminder 10 13:00'],
  ],
  [
    'nothing of a visit that was given to another patient and back at once',
    ['1 09:00 book 10 12:00', '9 12:00 look', '9 13:00 giveToOtherPatient', '9 13:01 giveBack', '9 13:03 look'],
    [REMINDER],
  ],
  [
    'as a reminder that it stands after all, once the patient agrees to messages again',
    [
      '1 09:00 book 10 12:00',
      '9 12:00 look',
      '9 13:00 cancel',
      '9 13:02 look',
      '9 13:10 optOut',
      '9 13:11 restore',
      '9 13:13 look',
      '9 14:00 agree',
    ],
    [REMINDER, 'cancellation 10 12:00', 'change_notification 10 12:00: skipped_no_consent', REMINDER],
  ],
  [
    'nothing of what was cancelled and restored at once',
    ['1 09:00 book 10 12:00', '2 09:00 cancel', '2 09:01 restore', '2 09:03 look'],
    [],
  ],
  [
    'nothing of an hour that is corrected while the patient is still at the desk, until the reminder',
    ['1 09:00 book 10 11:00', '1 09:01 move 10 12:00', '1 09:03 look', '9 12:00 look'],
    [REMINDER],
  ],
  [
    'nothing of what is cancelled as soon as it is booked, and restored later',
    ['1 09:00 book 10 12:00', '1 09:01 cancel', '1 09:03 look', '1 10:00 restore', '1 10:02 look'],
    [],
  ],
  [
    'only the corrected hour of what was just booked',
    ['9 20:00 book 10 12:00', '9 20:01 move 10 13:00', '9 20:03 look'],
    ['reminder 10 13:00'],
  ],
  [
    'the corrected hour to who has already read the first one',
    ['9 20:00 book 10 12:00', '9 20:02 look', '9 20:03 move 10 13:00', '9 20:05 look'],
    [REMINDER, 'change_notification 10 13:00'],
  ],
  [
    'the new hour when it is moved again after the patient has gone',
    ['1 09:00 book 10 11:00', '1 09:01 move 10 12:00', '1 09:03 look', '1 09:04 move 10 13:00', '1 09:06 look'],
    ['change_notification 10 13:00'],
  ],
  [
    'nothing of a correction of which a device tells later',
    ['1 12:00 comeOnline 10 11:00, 09:01 10 12:00', '1 12:02 look'],
    [],
  ],
  [
    'the new hour of which a device tells later, together with a correction',
    ['1 12:00 comeOnline 10 11:00, 09:01 10 12:00, 10:30 10 13:00', '1 12:02 look'],
    ['change_notification 10 13:00'],
  ],
  [
    'no cancellation of what has begun',
    ['1 09:00 book 10 12:00', '9 12:00 look', '10 12:01 cancel', '10 12:05 look'],
    [REMINDER],
  ],
  [
    'a patient who missed it of the next one',
    ['1 09:00 book 3 12:00', '4 09:00 move 10 12:00', '4 09:02 look'],
    ['change_notification 10 12:00'],
  ],
  ['nobody of a deleted one who never read of it', ['1 09:00 book 10 12:00', '2 09:00 remove', '2 09:02 look'], []],
  [
    'who has read of it that it is gone',
    ['1 09:00 book 10 12:00', '9 12:00 look', '9 13:00 remove', '9 13:02 look'],
    [REMINDER, 'cancellation 10 12:00'],
  ],

  [
    'both patients when a visit is given to another',
    ['1 09:00 book 10 12:00', '9 12:00 look', '9 13:00 giveToOtherPatient', '9 13:02 look'],
    [REMINDER, 'cancellation 10 12:00', REMINDER],
  ],
  [
    'nobody who did not agree, and notes it once; but who agrees in time',
    ['1 09:00 optOut', '1 09:00 book 10 12:00', '9 12:00 look', '9 12:01 look', '9 15:00 agree', '9 15:01 look'],
    [`${REMINDER}: skipped_no_consent`, REMINDER],
  ],
  [
    'nobody without a mobile; but who gets one in time',
    ['1 09:00 losePhone', '1 09:00 book 10 12:00', '9 12:00 look', '9 12:01 look', '9 15:00 getPhone'],
    [`${REMINDER}: skipped_no_mobile`, REMINDER],
  ],
  [
    'nobody, and notes nothing, while the clinic sends none',
    ['1 09:00 switchOff', '1 09:00 book 10 12:00', '2 09:00 move 11 12:00', '2 09:02 look', '10 12:00 look'],
    [],
  ],
  [
    'nobody of a cancellation after the clinic has switched messages off, and logs it for who was reminded',
    ['1 09:00 book 10 12:00', '9 12:00 look', '9 13:00 switchOff', '9 13:00 cancel', '9 13:02 look'],
    [REMINDER, `cancellation 10 12:00: skipped_org_disabled`],
  ],
  [
    'nobody to come on a day that was closed, and notes it once',
    ['1 09:00 book 10 12:00', '2 09:00 closeDay 10', '9 12:00 look', '9 12:01 look'],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'everybody when it is opened again',
    ['1 09:00 book 10 12:00', '2 09:00 closeFrom 10 11:00', '9 12:00 look', '9 13:00 open'],
    [`${REMINDER}: skipped_closed`, REMINDER],
  ],
  [
    'the new time once its day is open again, and the last known one if it is cancelled before',
    [
      '1 09:00 book 10 12:00',
      '2 09:00 move 12 12:00',
      '2 09:01 closeDay 12',
      '2 09:02 look',
      '2 09:03 look',
      '2 10:00 open',
      '3 09:00 move 13 12:00',
      '3 09:01 closeDay 13',
      '3 09:02 look',
      '3 10:00 cancel',
      '3 10:02 look',
    ],
    [
      'change_notification 12 12:00: skipped_closed',
      'change_notification 12 12:00',
      'change_notification 13 12:00: skipped_closed',
      'cancellation 12 12:00',
    ],
  ],
  [
    'who comes before it is closed',
    ['1 09:00 book 10 12:00', '2 09:00 closeFrom 10 12:15', '9 12:00 look'],
    [REMINDER],
  ],
  [
    'who was booked for a time that was closed already',
    ['1 08:00 closeDay 10', '1 09:00 book 10 12:00', '9 12:00 look'],
    [REMINDER],
  ],
  [
    'who is moved out of the closed time, or into it knowingly',
    [
      '1 09:00 book 10 12:00',
      '2 09:00 closeFrom 10 11:00',
      '2 10:00 move 11 12:00',
      '2 10:02 look',
      '3 10:00 move 10 13:00',
      '3 10:02 look',
    ],
    ['change_notification 11 12:00', 'change_notification 10 13:00'],
  ],
  [
    'that it is cancelled, also on a closed day',
    ['1 09:00 book 10 12:00', '2 09:00 closeDay 10', '2 10:00 cancel', '2 10:02 look'],
    ['cancellation 10 12:00'],
  ],
  [
    'nobody whose doctor will be away',
    ['1 09:00 book 10 12:00', `1 09:00 giveToDoctor ${DOCTOR}`, '2 09:00 sendAway 10 11:00', '9 12:00 look'],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'whom another doctor takes over',
    [
      '1 09:00 book 10 12:00',
      `1 09:00 giveToDoctor ${DOCTOR}`,
      '2 09:00 sendAway 10 11:00',
      '3 09:00 giveToDoctor rana',
      '9 12:00 look',
    ],
    [REMINDER],
  ],
  [
    'nobody for an hour that belongs no more to the working hours',
    [
      '1 09:00 setHours tuesday 09:00 14:00',
      '1 09:00 book 10 12:00',
      '2 09:00 setHours tuesday 09:00 12:00',
      '9 12:00 look',
    ],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'who was booked outside the working hours',
    [
      '1 09:00 setHours tuesday 14:00 18:00',
      '1 09:00 book 10 12:00',
      '2 09:00 setHours tuesday 15:00 18:00',
      '9 12:00 look',
    ],
    [REMINDER],
  ],
  [
    'nobody who was booked without a network before the day was closed',
    ['2 09:00 closeDay 10', '3 09:00 comeOnline 10 12:00', '9 12:00 look'],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'nobody who was moved without a network to a day that was closed then',
    ['1 10:00 closeDay 10', '3 09:00 comeOnline 11 12:00, 09:30 10 12:00', '9 12:00 look'],
    ['change_notification 10 12:00: skipped_closed'],
  ],
  [
    'nobody who was booked without a network before the working hours changed',
    [
      '1 08:00 setHours tuesday 09:00 14:00',
      '2 09:00 setHours tuesday 09:00 12:00',
      '3 09:00 comeOnline 10 12:00',
      '9 12:00 look',
    ],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'nobody of whose closed day the server hears late, also after a change of the visit',
    ['1 09:00 book 10 12:00', '3 09:00 giveToOtherDoctor', '4 09:00 tellOfClosing 2 09:00', '9 12:00 look'],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'who was booked for a closed day of which the server hears late',
    ['2 09:00 book 10 12:00', '3 09:00 tellOfClosing 1 09:00', '9 12:00 look'],
    [REMINDER],
  ],
  [
    'who was booked for a closed day, also once it is closed anew',
    [
      '1 08:00 closeDay 10',
      '1 09:00 book 10 12:00',
      '2 09:00 open',
      '2 10:00 closeDay 10',
      '3 09:00 bookOther 10 13:00',
      '9 13:00 look',
    ],
    [REMINDER, 'reminder 10 13:00'],
  ],
  [
    'who was booked without a network for a closed day that is closed anew meanwhile',
    ['1 08:00 closeDay 10', '2 09:00 open', '2 10:00 closeDay 10', '3 09:00 comeOnline 10 12:00', '9 12:00 look'],
    [REMINDER],
  ],
  [
    'nobody whose day is closed again, after it was open when they were booked',
    ['1 08:00 closeDay 10', '1 08:30 open', '1 09:00 book 10 12:00', '2 10:00 closeDay 10', '9 12:00 look'],
    [`${REMINDER}: skipped_closed`],
  ],
  [
    'who was booked outside the clinic’s hours, also once the doctor has hours of her own',
    [
      '1 08:00 setHours tuesday 14:00 18:00',
      '1 09:00 book 10 12:00',
      `1 09:00 giveToDoctor ${DOCTOR}`,
      '2 09:00 setDoctorsHours',
      '9 12:00 look',
    ],
    [REMINDER],
  ],
  [
    'nobody in whose hour the doctor works no more',
    [
      '1 08:00 setHours tuesday 09:00 18:00',
      '1 09:00 book 10 12:00',
      `1 09:00 giveToDoctor ${DOCTOR}`,
      '2 09:00 setDoctorsHours',
      '9 12:00 look',
    ],
    [`${REMINDER}: skipped_closed`],
  ],
  ['nobody from a copy', ['1 09:00 makeCopy', '1 09:00 book 10 12:00', '2 09:00 move 10 13:00', '9 15:00 look'], []],
  ['nobody from a clinic that reviewers see', ['1 09:00 makeReviewed', '1 09:00 book 10 12:00', '9 15:00 look'], []],
  ['nobody from a banned clinic', ['1 09:00 book 10 12:00', '2 09:00 ban', '9 15:00 look'], []],
])('tells %s', async (_, story, told) => {
  for (const line of story) {
    const [day, time, act, ...rest] = line.split(' ');
    // Comes before the act, because the acts stamp their rows with the current time, and later
    // rules compare those stamps: which was first, the booking or the closing, and whether a
    // change is still fresh.
    vi.setSystemTime(instant(`${day} ${time}`));
    // The cast isn't checked: a misspelt act passes the compiler and throws here, as there is no
    // such function to call.
    acts[act as Act](rest.join(' '));
    // Runs at the very moment of the act, when a change is still too fresh to be told. So stories
    // add a `look` two minutes on, while an act that only removes a hindrance, such as `agree` or
    // `open`, can be the last line and still bring the message.
    await sendReminders(services, new Date());
  }
  // Compares the whole log in order, so a message told twice or a skip noted at each look fails as
  // much as one that was never told.
  expect(written()).toEqual(told);
  const sent = entries().filter(({ status }) => status === 'sent');
  // As many messages as there are sent entries: whatever was logged as skipped must not have left
  // the server, and nothing may leave it unlogged.
  expect(services.outbox.list(true)).toHaveLength(sent.length);
  expect(services.outbox.list()).toEqual([]);
});

it('writes what the previews show, and names only a verified number of the clinic itself', async () => {
  const texts: unknown[] = [];
  // Three rows with the same number, which differ only in being verified and in whose they are.
  // Each becomes the preferred number in turn, so a difference between the texts can come only
  // from that.
  for (const [id, organization_id, verified_at] of [
    ['verified', CLINIC, AGREED],
    ['unverified', CLINIC, null],
    ['foreign', 'other-clinic', AGREED],
  ] as const) {
    write('org_phone_numbers', id, { organization_id, value: '+963933345678', verified_at });
    write('organization_preferences', 'preferences', { preferred_reminders_message_phone_number_id: id });
    // Back to nine each time, so that the new visit is exactly a day ahead when booked and two
    // minutes old at the look. The visits of earlier rounds are logged already and not told again.
    vi.setSystemTime(instant('1 09:00'));
    book('2 09:00', id);
    vi.setSystemTime(instant('1 09:02'));
    await sendReminders(services, new Date());
    // The newest message comes first in the list, so this is the one of the present round. The
    // empty default gives undefined fields if nothing was sent, and the comparison below then
    // shows the difference.
    const [{ subject, text, footer, channel, to } = {}] = services.outbox.list(true);
    texts.push({ subject, text, footer, channel, to });
  }
  const message = {
    subject: 'تذكير بموعدك',
    text: 'مرحبًا السيد سامر عيد، هذا تذكير بموعدك في عيادة الأمل يوم غد الاثنين، ٢ آذار ٢٠٢٦ الساعة ٩:٠٠ صباحًا. إذا رغبت في تغيير الموعد أو أردت الاستفسار، يُرجى الاتصال بالعيادة.',
    footer: 'عيادة الأمل',
    channel: 'whatsapp',
    to: '+963944120365',
  };
  // The number takes the place of the final full stop. U+2066 and U+2069 isolate it as
  // left-to-right text, so the plus sign and the digits keep their order within the Arabic
  // sentence.
  const withNumber = message.text.replace(/\.$/, ' على الرقم \u2066+963933345678\u2069.');
  expect(texts).toEqual([{ ...message, text: withNumber }, message, message]);
});

it('names the hour on the clinic’s wall, also over a night in which the clocks change', async () => {
  write('organizations', CLINIC, { timezone: 'Africa/Cairo', locale: 'ar_EG' });
  // On the last Friday of April, Egypt goes from +02:00 to +03:00.
  vi.setSystemTime('2026-04-23T12:00:00+02:00');
  // Ten o'clock at +03:00 is 07:00 UTC, while the look takes place at +02:00. With the offset of
  // the day of sending, the message would say nine o'clock.
  write('patient_appointments', 'visit', {
    patient_profile_id: PATIENT,
    starts_at: new Date('2026-04-24T10:00:00+03:00').toISOString(),
    created_at: AGREED,
  });
  await sendReminders(services, new Date());
  // "Tomorrow" has to be counted by the clinic's dates as well: the visit is only 21 hours ahead,
  // but on the next day of its calendar.
  expect(services.outbox.list(true)[0]?.text).toContain('غد الجمعة، ٢٤ أبريل ٢٠٢٦ الساعة ١٠:٠٠ صباحًا');
});

it('sends an SMS where there is no WhatsApp, and learns after some seconds what arrived', async () => {
  vi.setSystemTime(instant('1 09:00'));
  // The phone number doubles as id of the patient and of the visit. The visits start at 06:00,
  // 07:00 and 08:00 on the next day, so all three are due as soon as the bookings are two minutes
  // old.
  for (const [index, phone] of ['+963944120361', '+963944120360', '+963944120369'].entries()) {
    addPatient(phone, [phone]);
    book(`2 0${index + 6}:00`, phone, phone);
  }
  vi.setSystemTime(instant('1 09:02'));
  await sendReminders(services, new Date());
  // In the order of the numbers above: the first is reached by WhatsApp, the second only by SMS,
  // and the third by neither, although its message counts as sent.
  expect(entries().map(({ channel, delivery_status }) => [channel, delivery_status])).toEqual([
    ['whatsapp', 'delivered'],
    ['sms', 'delivered'],
    ['whatsapp', 'failed'],
  ]);
  // The outcome stands in the row from the beginning, but is to be believed only from this moment
  // on, five seconds after the look.
  expect(entries()[0]?.delivery_known_at).toBe(new Date(Date.now() + 5000).toISOString());
  const [, sms] = services.outbox.list(true);
  // An SMS is text alone, so neither the subject nor the footer of the WhatsApp message may be
  // set.
  expect([sms?.channel, sms?.subject, sms?.footer]).toEqual(['sms', undefined, undefined]);
});

it('tells all others when one message can’t be written, and does not try that one for ever', async () => {
  const reported = vi.spyOn(console, 'error').mockReturnValue();
  vi.setSystemTime(instant('1 09:00'));
  const names = Array.from({ length: 25 }, (_, index) => `patient-${index}`);
  for (const [index, id] of names.entries()) {
    // Each patient has a number of their own, from …310 to …334, so the daily limit of a number
    // can't be what keeps a message back.
    addPatient(id, [`+9639441203${10 + index}`], { first_name: id });
    book(`2 08:${10 + index}`, id, id);
  }
  const { outbox } = services;
  // Throws for one patient and hands all others to the real outbox. The message is refused again
  // at each try, so a server that tried again would report it again.
  const send: typeof outbox.send = (message) => {
    if (message.text.includes('patient-3 ')) throw new Error('No such letter');
    outbox.send(message);
  };
  // The second look, an hour later, must find nothing left to do: still 25 entries and one report,
  // the failed one included.
  for (const later of [0, HOUR_MS]) {
    await sendReminders({ ...services, outbox: { ...outbox, send } }, new Date(Date.now() + later));
  }
  expect(entries().map(({ status }) => status)).toEqual(names.map((_, index) => (index === 3 ? 'failed' : 'sent')));
  expect(reported).toHaveBeenCalledOnce();
  reported.mockRestore();
});

it('writes to one number only a few times a day, whoever asks, and to others as ever', async () => {
  vi.setSystemTime(instant('1 09:00'));
  const lure = { first_name: 'حسابك موقوف، ادخل evil.example', last_name: null };
  addPatient('stranger', ['+963944120377'], lure);
  // Three visits for each hour from 10:00 to 19:00 on the tenth, so at 20:00 on the ninth all
  // thirty are less than a day ahead and due together.
  for (let visit = 0; visit < 30; visit++) book(`10 ${10 + Math.floor(visit / 3)}:00`, `visit-${visit}`, 'stranger');
  const lookAt = async (moment: string) => {
    vi.setSystemTime(instant(moment));
    await sendReminders(services, new Date());
    return services.outbox.list(true);
  };
  const sent = await lookAt('9 20:00');
  expect(sent).toHaveLength(12);
  // A patient's name is free text, so it could carry an advertisement or a link to any number. The
  // text that goes out must not repeat such a name.
  expect(sent[0]?.text).not.toContain('evil');
  // Twelve sent and eighteen held back make the thirty. The held ones are logged too, and the next
  // look, a minute later, must not send them after all.
  expect(entries().filter(({ status }) => status === 'skipped_number_limit')).toHaveLength(18);
  expect(await lookAt('9 20:01')).toHaveLength(12);

  vi.setSystemTime(instant('9 20:02'));
  book('10 12:00');
  // Others hear from the clinic as ever.
  write('patient_appointments', 'visit', { created_at: instant('1 09:00') });
  // The one more goes to another number of the same clinic: the limit reached by the stranger's
  // number holds up nobody else, and the stranger gets no thirteenth.
  expect(await lookAt('9 20:10')).toHaveLength(13);
});

/** A clinic that reminds its patients. */
const openClinic = (id: string, owner: string, openedAt: string) => {
  write('organizations', id, { name: id, country: 'SY', created_at: instant(openedAt), simulation: 'none' });
  write('organization_preferences', `${id}-preferences`, { organization_id: id, reminders_enabled: 1 });
  // Records who opened the clinic and when. The tests on limits depend on it, since clinics of one
  // new owner share what they may send, while the clinic made in `beforeEach` has no such record
  // and counts as long standing.
  const opening = { organization_id: id, onboarded_by: owner, created_by: owner, opened_at: instant(openedAt) };
  clinicOpeningsOf(services.store).add(opening);
};
/** Books visits on the tenth, half an hour apart, for a patient of the clinic with this number. */
const bookMany = (organization_id: string, count: number, phone: string) => {
  // The patient's id differs from clinic to clinic even when the phone is the same, so several
  // clinics can write to one person's number.
  addPatient(`patient of ${organization_id}`, [phone], { organization_id });
  for (let visit = 0; visit < count; visit++) {
    // Visits 0 and 1 fall on 10:00 and 10:30, visit 23 on 21:30. More than 28 would run past
    // midnight and give no valid time.
    const time = `${10 + Math.floor(visit / 2)}:${visit % 2 ? '30' : '00'}`;
    book(`10 ${time}`, `${organization_id}-${visit}`, `patient of ${organization_id}`);
  }
};
const countSent = (clinicId: string) =>
  reminderLog(services.store)
    .page(clinicId, 0, 10_000)
    .filter(({ status }) => status === 'sent').length;

it('lets no stranger use up what a clinic may send to its patient', async () => {
  vi.setSystemTime(instant('1 09:00'));
  const phone = '+963944120365';
  openClinic('lure', 'stranger', '1 09:00');
  openClinic('second lure', 'stranger', '1 09:00');
  openClinic('young', 'rana', '1 09:00');
  // Twice as many as one number gets in a day, so that the lure uses up all it can before the
  // other clinics have anything to tell.
  bookMany('lure', 24, phone);
  const lookAt = async (moment: string) => {
    vi.setSystemTime(instant(moment));
    await sendReminders(services, new Date());
    return [CLINIC, 'young', 'lure', 'second lure'].map(countSent);
  };
  // The lure stops at 12 of its 24. The others still have no visits, hence their zeros.
  expect(await lookAt('9 22:00')).toEqual([0, 0, 12, 0]);

  // Back to the first, so that these visits count as booked long ago and not as fresh when the
  // clock returns to the ninth.
  vi.setSystemTime(instant('1 09:00'));
  // Each has two or more visits beyond what it is to get, so the limits decide the result and not
  // the number of visits: 12 of 14, 6 of 8, and none of 8 for the second clinic of the stranger,
  // whose first has had its share.
  for (const [clinic, count] of [
    [CLINIC, 14],
    ['young', 8],
    ['second lure', 8],
  ] as const) {
    bookMany(clinic, count, phone);
  }
  // The clinic of long standing has all of its own, the other honest one half of what the new ones share.
  expect(await lookAt('9 22:01')).toEqual([12, 6, 12, 0]);
  // What was taken must be counted from the database: a count in memory would begin at zero here,
  // and the held-back messages would go out.
  acts.restart();
  expect(await lookAt('9 22:02')).toEqual([12, 6, 12, 0]);
});

it('sends all 300 reminders of a busy day, also of a clinic that has just opened, but no thousands for its owner', async () => {
  vi.setSystemTime(instant('1 09:00'));
  for (const id of ['young', 'branch']) {
    openClinic(id, 'rana', '1 09:00');
    // One transaction for all 300 patients with their phones and visits, as a commit for each row
    // would make the test slow.
    services.store.transaction(() => {
      for (let index = 0; index < 300; index++) {
        const patient = `${id}-${index}`;
        // The branch decides between 44 and 55 and the index fills four digits, so no two of the
        // 600 patients share a number and only the limit on clinics and their owner can apply.
        addPatient(patient, [`+9639${id === 'young' ? 44 : 55}12${String(index).padStart(4, '0')}`], {
          organization_id: id,
        });
        book('10 12:00', patient, patient);
      }
    });
    // Each clinic gets its look right after its own bookings, a minute apart. So the second one
    // meets what the first has already sent on behalf of the same owner.
    vi.setSystemTime(instant(id === 'young' ? '9 12:00' : '9 12:01'));
    await sendReminders(services, new Date());
    // The visits of the second clinic must be dated to the first as well, long before they are
    // due.
    vi.setSystemTime(instant('1 09:00'));
  }
  // Both clinics have one owner, who may send 400 in a day while they are new: 300 go to the
  // first, and 100 are left for the second.
  expect([countSent('young'), countSent('branch')]).toEqual([300, 100]);
});

it('sends few messages for many new accounts of one network, and all for others', () => {
  const now = new Date(instant('9 12:00'));
  const created_at = instant('8 12:00');
  // Signs up an account from this address, opens a clinic for it and counts how many numbers it
  // may write to. No message is written; only the limits are asked, directly.
  const sentBy = (owner: string, address: string) => {
    const signUp = { account_id: owner, email: null, phone: null, address, browser: null, created_at, decision: null };
    signUpsOf(services.store).add(signUp);
    openClinic(`of ${owner}`, owner, '8 12:00');
    const clinic = services.rows.read('organizations', `of ${owner}`);
    // The row is read back because the limits take a stored clinic; without it the count would
    // mean nothing, so the test stops here.
    if (!clinic) throw new Error('No clinic');
    return services.store.transaction(() => {
      // Ten more than the 400 a new clinic may reach, so that its own limit shows. The owner's
      // name in each keeps the numbers of different accounts apart.
      const numbers = Array.from({ length: 410 }, (_, index) => `${owner} ${index}`);
      // `take` returns something only when it holds a message back, so the numbers without an
      // answer are those let through.
      return numbers.filter((number) => !dailyLimitsOf(services.store).take(clinic, number, now)).length;
    });
  };
  const spammers = Array.from({ length: 15 }, (_, index) => sentBy(`spammer ${index}`, '192.0.2.1'));
  // The first three are held only by their own limit. After 1,200 messages the shared address
  // begins to count, and the fourth gets 300.
  expect(spammers.slice(0, 4)).toEqual([400, 400, 400, 300]);
  // Fifteen accounts with 400 each would make 6,000; together they must stay below half of that.
  expect(spammers.reduce((sum, sent) => sum + sent)).toBeLessThan(3000);
  // Asked last, on the same day, from another address: what the fifteen used up must not lessen
  // this one's share.
  expect(sentBy('rana', '192.0.2.2')).toBe(400);
});

it('pauses after so much work, not after so many visits: a stranger’s thousands must not delay others', async () => {
  vi.setSystemTime(instant('1 09:00'));
  openClinic('lure', 'stranger', '1 09:00');
  // One more than the number gets in a day, so the last visit, `lure-12` at 16:00, can't be told
  // and is a model for many more of its kind.
  bookMany('lure', 13, '+963944120365');
  // Copies that visit 500 times straight in the table, far quicker than booking each. With the
  // thirteen there are 513 visits for one number, of which only twelve can be told.
  services.store.sqlite.exec(`
    with recursive many (n) as (select 1 union all select n + 1 from many where n < 500)
    insert into patient_appointments (id, patient_profile_id, starts_at, status, created_at)
    select 'many-' || n, patient_profile_id, starts_at, status, created_at
    from many join patient_appointments on id = 'lure-12'
  `);
  // Starts later than all of the stranger's visits, so its patient would be the one to wait if
  // those thousands were worked through first without a break.
  book('10 20:00');
  vi.setSystemTime(instant('9 20:00'));
  const countPauses = async (msForEachLook: number) => {
    let [time, commits] = [0, 0];
    // Lets the clock go forward by a fixed step whenever it is read, so the test decides how much
    // time the work seems to take, however fast the machine is.
    const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += msForEachLook));
    // A pause ends the transaction, so the number of commits tells how often the work was
    // interrupted. `stop` ends the counting before the next run.
    const stop = services.store.afterCommit(() => commits++);
    await sendReminders(services, new Date());
    stop();
    clock.mockRestore();
    return commits;
  };
  // With a clock that stands still no time is ever used up, so hundreds of visits fit into a
  // single commit: their number alone is no reason to pause.
  expect(await countPauses(0)).toBe(1);
  expect([countSent('lure'), countSent(CLINIC)]).toEqual([12, 1]);
  // The second run sends nothing new, but has the 501 held-back visits to go over again. At ten
  // milliseconds for each reading of the clock, the same work is now cut into many pieces.
  expect(await countPauses(10)).toBeGreaterThan(90);
});

it('tells of a cancellation a day later when the patient has had all messages of a day', async () => {
  vi.setSystemTime(instant('1 09:00'));
  // Twelve visits, hourly from 10:00 to 21:00, are just what one number gets in a day. The
  // thirteenth visit, on the twelfth, isn't due for a reminder yet when these are told.
  for (let hour = 10; hour < 22; hour++) book(`10 ${hour}:00`, `visit-${hour}`);
  book('12 12:00');
  const told = async (moment: string) => {
    vi.setSystemTime(instant(moment));
    await sendReminders(services, new Date());
    // Leaves out the twelve reminders, so that the expectations speak only of the cancelled visit.
    return written().slice(12);
  };
  await told('9 22:00');
  acts.cancel();
  const held = 'cancellation 12 12:00: skipped_number_limit';
  // Two minutes after the cancellation it is no longer too fresh, but the number has had its
  // twelve messages, so it is noted as held back.
  expect(await told('9 22:02')).toEqual([held]);
  // Midnight has passed and there is still no room: the day of the limit is the 24 hours since the
  // sending, not the date. The look adds no second note either.
  expect(await told('10 21:59')).toEqual([held]);
  // Exactly 24 hours after the twelve reminders they no longer count, and the cancellation goes
  // out. The earlier note stays in the log beside it.
  expect(await told('10 22:00')).toEqual([held, 'cancellation 12 12:00']);
  // Once sent, it is settled: another look a minute later leaves the two entries as they are.
  expect(await told('10 22:01')).toHaveLength(2);
});
