/*
 * Prepares the demonstration clinics for patient reminders and makes up a log of messages for the
 * first of them. `playReminders` does all of it in one transaction: it sets a mark, changes the
 * clinics and their phone numbers, then writes the log from the latest past appointments. The
 * message texts are not made here, only who was told, when, how and with what outcome.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { hasEffectiveReminderConsent } from '@quorvelane/domain/reminderConsent';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { phoneSupportsReminders } from '@quorvelane/phone/phoneNumbers';
import { deliveryOf, hasWhatsApp } from '../outbox/patientServices.ts';
import { mobileOf } from '../reminders/mobileOf.ts';
import { type ReminderEntry, reminderLog } from '../reminders/reminderLog.ts';
import { makeRandom } from '../sampleClinics/random.ts';
import type { Services } from '../services.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';

const SENDS = 60;
/**
 * A fixed seed makes the same draws for the same appointments.
 */
const SEED = 12;

type Visit = { id: string; patient_profile_id: string; starts_at: string; canceled_at: string | null };

const changed = <T extends TableName>(table: T, row: StoredRow<T>) => ({ table, id: row.id, row }) as RowChange;

/** The clinic's mobile numbers are verified, and the first of them is the one to call. */
const changeNumbers = ({ rows }: Services, organization_id: string, at: string): RowChange[] => {
  // A number that can't carry reminders loses its verification, while one that can keeps an
  // earlier stamp if it has one.
  const numbers = rows
    .find('org_phone_numbers', { organization_id })
    .map((row) => ({ ...row, verified_at: phoneSupportsReminders(row.value ?? '') ? (row.verified_at ?? at) : null }));
  // Null when no number qualifies, which also clears an earlier preference.
  const preferred = numbers.find(({ verified_at }) => verified_at)?.id ?? null;
  return [
    ...numbers.map((row) => changed('org_phone_numbers', row)),
    ...rows
      .find('organization_preferences', { organization_id })
      .map((row) =>
        changed('organization_preferences', { ...row, preferred_reminders_message_phone_number_id: preferred }),
      ),
  ];
};

/**
 * Gives skipped entries the same fields as sent ones, all null.
 */
const UNSENT = { channel: null, delivery_status: null, delivery_known_at: null } as const;

/** What the patients of the last appointments were told, and why some were not. */
const makeUpSends = ({ store, rows }: Services, organization_id: string, now: Date): Omit<ReminderEntry, 'id'>[] => {
  const random = makeRandom(SEED);
  const latest = store.sqlite
    .prepare<[string, string, number], Visit>(
      `select a.id, a.patient_profile_id, a.starts_at, a.canceled_at from patient_appointments a
       join patient_profiles p on p.id = a.patient_profile_id
       where p.organization_id = ? and a.starts_at < ? order by a.starts_at desc limit ?`,
    )
    .all(organization_id, now.toISOString(), SENDS);
  return latest.flatMap(({ id, patient_profile_id, starts_at, canceled_at }) => {
    const patient = rows.read('patient_profiles', patient_profile_id);
    if (!patient) return [];
    const dayBefore = new Date(Date.parse(starts_at) - DAY_MS);
    const isMoved = !canceled_at && random.chance(0.1);
    // A reminder goes out a day before the appointment and a notice of a change two days before.
    // For an appointment on the 10th at 14:00 that is the 9th or the 8th at 14:00. A cancellation
    // is told at the moment it was made.
    const at = canceled_at ? new Date(canceled_at) : isMoved ? new Date(dayBefore.getTime() - DAY_MS) : dayBefore;
    const to = mobileOf(rows, patient_profile_id, 'SY');
    // Consent is checked before the number, so a patient who lacks both is logged as
    // `skipped_no_consent`.
    const outcome = !hasEffectiveReminderConsent(patient)
      ? ({ ...UNSENT, status: 'skipped_no_consent' } as const)
      : !to
        ? ({ ...UNSENT, status: 'skipped_no_mobile' } as const)
        : ({ status: 'sent', channel: hasWhatsApp(to) ? 'whatsapp' : 'sms', ...deliveryOf(to, at) } as const);
    return {
      organization_id,
      patient_profile_id,
      patient_appointment_id: id,
      starts_at,
      kind: canceled_at ? 'cancellation' : isMoved ? 'change_notification' : 'reminder',
      reminds: 0,
      created_at: at.toISOString(),
      ...outcome,
    };
  });
};

/**
 * Lets the first clinic play a real one, whose patients get messages; the other stays a demonstration, and silent. It
 * happens once for each database, also in those that were made before there were reminders.
 */
export const playReminders = (services: Services, [real, ...others]: readonly string[], now: Date): void => {
  const { store, rows } = services;
  // Also undefined when the list of clinics is empty, and then nothing is marked as played.
  const organization = real && rows.read('organizations', real);
  if (!organization) return;
  store.transaction(() => {
    // The mark is set in the same transaction as the rows, so it isn't kept without them.
    if (!store.replace('demo_reminders', 'played')) return;
    // Only the first clinic leaves the simulation, but the numbers of all the clinics are changed.
    applyChanges(services, null, [
      changed('organizations', { ...organization, simulation: 'none' }),
      ...[real, ...others].flatMap((clinic) => changeNumbers(services, clinic, now.toISOString())),
    ]);
    // The query gives the latest appointments first, and messages precede them by differing times,
    // so they are sorted again to enter the log oldest first. ISO times in UTC compare correctly
    // as text.
    const sends = makeUpSends(services, real, now).sort((a, b) => (a.created_at < b.created_at ? -1 : 1));
    for (const send of sends) reminderLog(store).add(send);
    // Earlier versions kept the messages in these rows.
    for (const { id } of rows.find('patient_appointment_reminder_sends', {})) {
      rows.remove('patient_appointment_reminder_sends', id);
    }
  });
};
