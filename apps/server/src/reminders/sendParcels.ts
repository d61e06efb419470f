import { createHash } from 'node:crypto';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { reportFailure } from '../http/reportFailure.ts';
import type { Message } from '../outbox/outbox.ts';
import { type Carry, Refused } from '../outbox/parcel.ts';
import type { Store } from '../store/store.ts';
import { type AppointmentChange, appointmentChanges } from './appointmentChanges.ts';
import { dailyLimitsOf } from './dailyLimits.ts';
import { type ReminderEntry, reminderLog } from './reminderLog.ts';

/** A message to a patient, and what the log says of it once its service has answered. */
export type ReminderParcel = {
  message: Message;
  organization: StoredRow<'organizations'>;
  entry: Omit<ReminderEntry, 'id' | 'status'>;
  /** Of which the message tells. */
  change?: AppointmentChange;
};

const AT_ONCE = 5;
const LONGEST_ANSWER_MS = MINUTE_MS / 2;

/** The same when it is tried again, also after a crash between the answer and the log. */
const idOf = ({ entry, change }: ReminderParcel) =>
  createHash('sha256')
    .update(
      JSON.stringify([
        entry.patient_appointment_id,
        entry.patient_profile_id,
        entry.starts_at,
        entry.kind,
        change?.changed_at,
      ]),
    )
    .digest('hex');

/**
 * Sends messages to patients, and logs what became of them. Rejects when the service can't be had: what it has not taken
 * stays unlogged, so it is still due, and written anew at the next look.
 */
export const sendParcels = async (store: Store, gateway: Carry, parcels: ReminderParcel[], now: Date) => {
  const log = reminderLog(store);
  let outage: unknown;

  const send = async (parcel: ReminderParcel): Promise<Partial<ReminderEntry> | undefined> => {
    if (outage) return undefined;
    try {
      const signal = AbortSignal.timeout(LONGEST_ANSWER_MS);
      const { channel, delivery } = await gateway({ ...parcel.message, id: idOf(parcel) }, signal);
      return { status: 'sent', delivery_status: delivery ?? null, ...(channel && { channel }) };
    } catch (error) {
      if (!(error instanceof Refused)) {
        outage = error;
        return undefined;
      }
      reportFailure(`Telling a patient of appointment ${parcel.entry.patient_appointment_id}`, error.message);
      return { status: 'failed' };
    }
  };

  while (parcels.length > 0) {
    const some = parcels.splice(0, AT_ONCE);
    const answers = await Promise.all(some.map(send));
    store.transaction(() => {
      for (const [index, { entry, change, organization, message }] of some.entries()) {
        const answer = answers[index];
        if (!answer) dailyLimitsOf(store).giveBack(organization, message.to, now);
        else {
          log.add({ status: 'failed', ...entry, ...answer });
          if (change) appointmentChanges(store).remove(change);
        }
      }
    });
  }
  if (outage) throw outage;
};
