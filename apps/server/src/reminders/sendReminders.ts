import { setTimeout } from 'node:timers/promises';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { hasEffectiveReminderConsent } from '@quorvelane/domain/reminderConsent';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { ReminderKind } from '@quorvelane/reminder-messages';
import { remedyOf, reportFailure } from '../http/reportFailure.ts';
import { deliveryOf, hasWhatsApp } from '../outbox/patientServices.ts';
import { formerServerOf } from '../restore/formerServer.ts';
import type { Services } from '../services.ts';
import type { Rows } from '../store/rows.ts';
import { type AppointmentChange, appointmentChanges, QUIET_MS } from './appointmentChanges.ts';
import { isVisitClosed } from './closedVisits.ts';
import { dailyLimitsOf } from './dailyLimits.ts';
import { dueAppointments } from './dueAppointments.ts';
import { type Courier, makeCourier } from './makeCourier.ts';
import { mobileOf } from './mobileOf.ts';
import { isHeldBack, mayBeKnown, type ReminderEntry, reminderLog, type SkipReason } from './reminderLog.ts';
import { type Sender, writeMessage } from './writeMessage.ts';

const DEFAULT_LEAD_HOURS = 24;
/** Somebody who books so shortly before needs no reminder. */
const FRESH_HOURS = 3;
/** Read at once, and handled in one transaction. */
const PAGE = 5;
/**
 * So long a transaction goes on to further pages: everybody else waits meanwhile. Time counts, not messages: a stranger's
 * 100,000 visits that are held back are looked at quickly, and must not hold up the reminders of others.
 */
const BATCH_MS = 3;
/** The pause between batches. A request arrives in several parts, and must not wait for a batch before each. */
const REST_MS = 5;

type Sending = Pick<Services, 'store' | 'rows' | 'outbox' | 'carriers'> & {
  now: Date;
  /** Takes what really leaves, after the transaction. */
  courier?: Courier;
};

type News = {
  kind: ReminderKind;
  appointmentId: string;
  startsAt: string;
  patient: StoredRow<'patient_profiles'>;
  sender: Sender;
  /** What became of the appointment; none for a reminder. */
  change?: AppointmentChange;
  /** The server was restored from a copy, and the former one may have sent it. */
  isMaybeSent?: boolean;
};

/** Undefined for clinics from which nobody may hear: demonstrations, copies with disguised numbers, banned ones. */
const readSender = (rows: Rows, organization_id: string | null): Sender | undefined => {
  const organization = organization_id ? rows.read('organizations', organization_id) : undefined;
  if (!organization || organization.banned_at || (organization.simulation ?? 'none') !== 'none') return undefined;
  const preferences = rows.find('organization_preferences', { organization_id })[0];
  const phoneId = preferences?.preferred_reminders_message_phone_number_id;
  const phone = phoneId ? rows.read('org_phone_numbers', phoneId) : undefined;
  const isOwn = phone?.organization_id === organization_id && phone?.verified_at;
  return { organization, preferences, phone: (isOwn && phone?.value) || undefined };
};

const leadOf = ({ preferences }: Sender) => (preferences?.reminders_lead_hours ?? DEFAULT_LEAD_HOURS) * HOUR_MS;

/** A message that was handed over to be sent is logged once its service has answered. */
type Outcome = ReminderEntry['status'] | 'handed_over' | undefined;

/** Sends the message, or logs why not; both only once. */
const notify = (
  { store, rows, outbox, carriers, now, courier }: Sending,
  { kind, appointmentId, startsAt, patient, sender, change, isMaybeSent }: News,
): Outcome => {
  const log = reminderLog(store);
  const { organization, preferences } = sender;
  const earlier = log.about(appointmentId, patient.id);
  const entry = {
    organization_id: organization.id,
    patient_profile_id: patient.id,
    patient_appointment_id: appointmentId,
    starts_at: startsAt,
    kind,
    reminds: 0,
    channel: null,
    delivery_status: null,
    delivery_known_at: null,
    created_at: now.toISOString(),
  } as const;
  const skip = (status: SkipReason) => {
    const isNoted = earlier.some((other) => other.status === status && other.starts_at === startsAt);
    if (!isNoted) log.add({ ...entry, status });
    return status;
  };

  if (!preferences?.reminders_enabled) {
    // A patient who never got a message misses none.
    return earlier.some(({ status }) => status === 'sent') ? skip('skipped_org_disabled') : undefined;
  }
  if (!hasEffectiveReminderConsent(patient)) return skip('skipped_no_consent');
  const visit = kind !== 'cancellation' && rows.read('patient_appointments', appointmentId);
  if (visit && isVisitClosed({ store, rows }, visit, organization)) return skip('skipped_closed');
  if (isMaybeSent) return skip('skipped_put_back');
  if (courier?.isInVain(startsAt)) return 'handed_over';

  const isNear = Date.parse(startsAt) - now.getTime() <= leadOf(sender);
  const reminds = kind !== 'cancellation' && isNear ? 1 : 0;
  try {
    return store.transaction(() => {
      const to = mobileOf(rows, patient.id, organization.country);
      if (!to) return skip('skipped_no_mobile');
      const held = dailyLimitsOf(store).take(organization, to, now);
      if (held) return skip(held);
      // A real service finds out by itself which numbers have WhatsApp.
      const isOnWhatsApp = carriers !== undefined || hasWhatsApp(to);
      const message = writeMessage(sender, { kind, to, patient, startsAt, now, hasWhatsApp: isOnWhatsApp });
      if (carriers) {
        const previous = earlier.find(mayBeKnown);
        courier?.add({
          message,
          organization,
          change,
          previous,
          entry: { ...entry, reminds, channel: message.channel },
        });
        return 'handed_over';
      }
      outbox.send(message);
      log.add({ ...entry, reminds, status: 'sent', channel: message.channel, ...deliveryOf(to, now) });
      return 'sent';
    });
  } catch (error) {
    // As with a full disk: no message at all can be sent before that is cured.
    if (remedyOf(error)) throw error;
    reportFailure(`Telling a patient of appointment ${appointmentId}`, error);
    // Logged as failed, so that it isn't tried again every half minute.
    log.add({ ...entry, reminds, status: 'failed' });
    return 'failed';
  }
};

const remind = (sending: Sending, appointment: StoredRow<'patient_appointments'>) => {
  const { store, rows, now } = sending;
  const { id, patient_profile_id, starts_at, created_at } = appointment;
  const patient = patient_profile_id && rows.read('patient_profiles', patient_profile_id);
  const sender = patient && readSender(rows, patient.organization_id);
  if (!sender || !starts_at) return;
  const start = Date.parse(starts_at);
  if (start - now.getTime() > leadOf(sender)) return;
  // An appointment that was only just booked may still be corrected or deleted.
  if (created_at && Math.abs(now.getTime() - Date.parse(created_at)) < QUIET_MS) return;
  const bookedBefore = created_at ? start - Date.parse(created_at) : Number.POSITIVE_INFINITY;
  if (bookedBefore <= Math.min(FRESH_HOURS * HOUR_MS, leadOf(sender))) return;
  const dueAt = Math.max(start - leadOf(sender), Date.parse(created_at ?? '') || 0);
  const isMaybeSent = formerServerOf(store).mayHaveDone(dueAt, now);
  notify(sending, { kind: 'reminder', appointmentId: id, startsAt: starts_at, patient, sender, isMaybeSent });
};

const notifyOfChange = (sending: Sending, change: AppointmentChange): Outcome => {
  const { store, rows, now } = sending;
  const { patient_appointment_id: appointmentId, patient_profile_id: patientId } = change;
  const patient = rows.read('patient_profiles', patientId);
  const sender = patient && readSender(rows, patient.organization_id);
  if (!sender) return undefined;

  const stored = rows.read('patient_appointments', appointmentId);
  // For this patient, an appointment that was given to another one is gone.
  const appointment = stored?.patient_profile_id === patientId ? stored : undefined;
  const earlier = reminderLog(store).about(appointmentId, patientId);
  const last = earlier.find(({ status }) => !isHeldBack(status));
  // The message may have left after the change was noted.
  const told = last && mayBeKnown(last) ? last : undefined;
  const knowsOfCancellation = told ? told.kind === 'cancellation' : change.was_cancelled === 1;
  const knownStart = told?.starts_at ?? change.starts_at;
  const news = { appointmentId, patient, sender, change };
  const isAhead = (startsAt: string) => startsAt > now.toISOString();

  if (!appointment || appointment.status === 'cancelled') {
    // A deleted appointment may never have been agreed with the patient.
    const isNews = !knowsOfCancellation && (appointment || earlier.some(mayBeKnown));
    if (!isNews || !isAhead(knownStart)) return undefined;
    return notify(sending, { ...news, kind: 'cancellation', startsAt: knownStart });
  }
  const { starts_at: startsAt, status } = appointment;
  if ((status ?? 'scheduled') !== 'scheduled' || !startsAt || !isAhead(startsAt)) return undefined;
  // Without a known start, the patient was still at the desk, and heard of the change there. Whoever was told there of a
  // cancellation also hears in person that the appointment stands after all.
  if (!knownStart || (startsAt === knownStart && told?.kind !== 'cancellation')) return undefined;
  return notify(sending, { ...news, kind: 'change_notification', startsAt });
};

/**
 * Tells patients what is due at `now`: first what became of appointments that were changed, then which ones are near.
 *
 * A reminder is due from the clinic's lead time until the appointment begins, so a server that was off sends it late.
 * Bookings, moves and cancellations are told when nothing was changed for two minutes, if what holds then is not what
 * the patient knows; within the lead time that is the reminder. They know what the last message said, whatever became of
 * the appointment while it was on its way. Nobody is told to come when it was closed meanwhile.
 */
export const sendReminders = async (
  services: Pick<Services, 'store' | 'rows' | 'outbox' | 'carriers'>,
  now: Date,
  signal?: AbortSignal,
): Promise<void> => {
  const { store, carriers } = services;
  const courier = carriers?.gateway && makeCourier(store, carriers.gateway, now);
  const sending = { ...services, now, courier };
  const inTurn = async <T>(next: () => T[], handle: (item: T) => void) => {
    for (let page = next(); page.length > 0; page = next()) {
      const end = performance.now() + BATCH_MS;
      store.transaction(() => {
        while (page.length > 0) {
          for (const item of page) handle(item);
          // What comes after the pause is read after it: it may have changed by then.
          if (performance.now() >= end) return;
          page = next();
        }
      });
      await courier?.send();
      await setTimeout(REST_MS);
      if (signal?.aborted) return;
    }
  };

  const changes = appointmentChanges(store);
  const quiet = changes.until(new Date(now.getTime() - QUIET_MS).toISOString());
  await inTurn(
    () => quiet.next(PAGE),
    (change) => {
      const outcome = notifyOfChange(sending, change);
      if (outcome !== 'handed_over' && !isHeldBack(outcome)) changes.remove(change);
    },
  );
  if (signal?.aborted) return;
  const due = dueAppointments(store).from(now);
  await inTurn(
    () => due.next(PAGE),
    (appointment) => remind(sending, appointment),
  );
  if (!signal?.aborted) await courier?.finish();
};
