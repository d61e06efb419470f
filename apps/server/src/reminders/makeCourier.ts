import { createHash } from 'node:crypto';
import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { reportFailure } from '../http/reportFailure.ts';
import type { Message } from '../outbox/outbox.ts';
import { type Carry, Refused, Unanswered } from '../outbox/parcel.ts';
import type { Store } from '../store/store.ts';
import { type AppointmentChange, appointmentChanges } from './appointmentChanges.ts';
import { dailyLimitsOf } from './dailyLimits.ts';
import { type ReminderEntry, reminderLog } from './reminderLog.ts';
import { type TurnedAway, turnedAwayOf } from './turnedAway.ts';

/** A message to a patient, and what the log says of it once its service has answered. */
type ReminderParcel = {
  message: Message;
  organization: StoredRow<'organizations'>;
  entry: Omit<ReminderEntry, 'id' | 'status'>;
  /** Of which the message tells. */
  change?: AppointmentChange;
  /** The last message to this patient about this appointment. */
  previous?: ReminderEntry;
};

/** So long a message waits at most until it is tried again. */
export const LONGEST_PAUSE_MS = 5 * MINUTE_MS;
/** Who isn't told so shortly before the appointment counts as not told: the next look may come too late. */
const LAST_LOOK_MS = 2 * LONGEST_PAUSE_MS;
/** Then the clinic had better see that it must call the patient. */
const LONGEST_TRIED_MS = 6 * HOUR_MS;

const AT_ONCE = 5;
const LONGEST_ANSWER_MS = MINUTE_MS / 2;
/** When so many in a row are turned away, the gateway is away for all. */
const MOST_IN_A_ROW = 20;
/** One without an answer counts as several: it took long, and can't be tried again. */
const UNANSWERED_COUNTS = 4;

/**
 * The same when it is tried again, also after a crash between the answer and the log; another one when the same is told
 * anew, after something else.
 */
const idOf = ({ entry, previous }: ReminderParcel) =>
  createHash('sha256')
    .update(
      JSON.stringify([
        entry.patient_appointment_id,
        entry.patient_profile_id,
        entry.starts_at,
        entry.kind,
        previous?.created_at,
      ]),
    )
    .digest('hex');

type Try = ReminderParcel & { id: string; earlier?: TurnedAway };
/** What the log is to say; nothing if it can be tried again. */
type Answer = Partial<ReminderEntry> | 'turned_away' | 'unasked' | 'outdated';

/**
 * Hands messages to the gateway during one look, and logs what became of them. What the gateway doesn't take now stays
 * unlogged, so it is still due, and written anew at the next look.
 *
 * It may turn away one number, or everything, and says the same of both. So all others are tried all the same, until
 * too many in a row were not taken. Whoever was turned away comes after everybody else from then on, the longest ago
 * first: however many there are, they hold up nobody, and each has another turn. A message that is turned away while
 * others are taken, and one whose appointment comes too near, count as failed in the end.
 */
export const makeCourier = (store: Store, gateway: Carry, now: Date) => {
  const log = reminderLog(store);
  const turnedAway = turnedAwayOf(store);
  const first: Try[] = [];
  const again: (Try & { earlier: TurnedAway })[] = [];
  let hasTaken = false;
  let inARow = 0;
  let outage: unknown;

  const isAway = () => inARow >= MOST_IN_A_ROW;
  const canWait = (startsAt: string) => Date.parse(startsAt) - now.getTime() > LAST_LOOK_MS;
  const since = (time: string) => now.getTime() - Date.parse(time);

  /** Whether the appointment was changed after the message was written: others may have held it up. */
  const isOutdated = ({ entry: { patient_appointment_id: id, patient_profile_id: patientId }, change }: Try) =>
    appointmentChanges(store).of(id, patientId)?.changed_at !== change?.changed_at;

  const ask = async (one: Try): Promise<Answer> => {
    const { id, message, entry, earlier } = one;
    if (isOutdated(one)) return 'outdated';
    const isResting = earlier?.alone_since && !hasTaken && since(earlier.tried_at) < LONGEST_PAUSE_MS;
    if (isAway() || isResting) return 'unasked';
    try {
      const signal = AbortSignal.timeout(LONGEST_ANSWER_MS);
      const { channel, delivery } = await gateway({ ...message, id }, signal);
      hasTaken = true;
      inARow = 0;
      return { status: 'sent', delivery_status: delivery ?? null, ...(channel && { channel }) };
    } catch (error) {
      if (!(error instanceof Refused)) {
        inARow += 1;
        if (!earlier?.alone_since) outage = error;
        return 'turned_away';
      }
      inARow = error instanceof Unanswered ? inARow + UNANSWERED_COUNTS : 0;
      if (isAway()) outage = error;
      reportFailure(`Telling a patient of appointment ${entry.patient_appointment_id}`, error.message);
      return { status: 'failed' };
    }
  };

  const isOverdue = ({ alone_since }: TurnedAway) =>
    hasTaken && alone_since !== null && since(alone_since) >= LONGEST_TRIED_MS;

  const deliver = async (tries: Try[]) => {
    while (tries.length > 0) {
      const some = tries.splice(0, AT_ONCE);
      const answers = await Promise.all(some.map(ask));
      store.transaction(() => {
        for (const [index, { id, entry, change, organization, message, earlier }] of some.entries()) {
          const answer = answers[index];
          const isTurnedAway = answer === 'turned_away';
          if (isTurnedAway) turnedAway.note(id, now);
          const isGivenUp = !canWait(entry.starts_at) || (isTurnedAway && earlier && isOverdue(earlier));
          if (answer === 'outdated' || (typeof answer === 'string' && !isGivenUp)) {
            dailyLimitsOf(store).giveBack(organization, message.to, now);
            continue;
          }
          log.add({ status: 'failed', ...entry, ...(typeof answer === 'object' && answer) });
          turnedAway.remove(id);
          if (change) appointmentChanges(store).remove(change);
        }
      });
    }
  };

  return {
    /** Whether it is in vain to write a message now: the gateway is away, and it can still wait. */
    isInVain: (startsAt: string) => isAway() && canWait(startsAt),
    add: (parcel: ReminderParcel): void => {
      const id = idOf(parcel);
      const earlier = turnedAway.find(id);
      if (earlier) again.push({ ...parcel, id, earlier });
      else first.push({ ...parcel, id });
    },
    send: () => deliver(first),
    /** Tries those again that were turned away before. Rejects with the last outage. */
    finish: async () => {
      await deliver(again.sort((one, other) => (one.earlier.tried_at < other.earlier.tried_at ? -1 : 1)));
      if (hasTaken) store.transaction(() => turnedAway.blame(now));
      if (outage) throw outage;
    },
  };
};

export type Courier = ReturnType<typeof makeCourier>;
