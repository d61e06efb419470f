import { randomUUID } from 'node:crypto';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Store } from '../store/store.ts';
import type { Carriers } from './carriers.ts';
import { type Message, NotSent, type Outbox } from './outbox.ts';
import { type Parcel, Refused } from './parcel.ts';

/** The application waits 15 seconds for an answer. */
const AWAITED_MS = 10_000;
const UNHURRIED_MS = MINUTE_MS;
const LOOK_EVERY_MS = MINUTE_MS / 2;

type WaitingRow = { id: string; message: string; written_at: number; next_try_at: number };

/** As long as it has waited already, so ever longer. */
const pauseAfter = (waitedMs: number) => Math.min(HOUR_MS, Math.max(MINUTE_MS, waitedMs));

/**
 * Really sends messages. Notices wait in the database until their service takes them, for a day at most. What somebody
 * is looking for, codes above all, leaves at once or never, and is written nowhere.
 */
export const makePostOffice = (store: Store, { mail, gateway }: Carriers): Outbox => {
  const { sqlite, transaction } = store;
  const insert = sqlite.prepare<WaitingRow>(
    'insert into waiting_messages values (@id, @message, @written_at, @next_try_at)',
  );
  const selectDue = sqlite.prepare<[number], WaitingRow>(
    'select * from waiting_messages where next_try_at <= ? order by next_try_at limit 1',
  );
  const postpone = sqlite.prepare<[number, string]>('update waiting_messages set next_try_at = ? where id = ?');
  const remove = sqlite.prepare<[string]>('delete from waiting_messages where id = ?');

  let awaited: Message[] | undefined;
  let hasNew = false;

  const carry = async (parcel: Parcel, withinMs: number, ending?: AbortSignal) => {
    const carrier = parcel.channel === 'email' ? mail : gateway;
    if (!carrier) throw new Refused('There is no gateway for messages to numbers (MESSAGES_URL)');
    const end = AbortSignal.timeout(withinMs);
    try {
      await carrier(parcel, AbortSignal.any([end, ...(ending ? [ending] : [])]));
    } catch (error) {
      if (!end.aborted) throw error;
      // A gateway may have sent it all the same.
      throw new (error instanceof Refused ? Refused : Error)(`No answer within ${withinMs / 1000} seconds`);
    }
  };

  /** An outage is reported once, not for each message that waits for its end. */
  const troubles = new Map<Message['channel'], string>();
  const noteTrouble = (channel: Message['channel'], { message }: Error) => {
    if (troubles.get(channel) === message) return;
    troubles.set(channel, message);
    reportFailure(`Sending messages (${channel})`, message);
  };

  const tryWaiting = async ({ id, message, written_at }: WaitingRow, ending: AbortSignal): Promise<void> => {
    const parcel: Parcel = { ...(JSON.parse(message) as Message), id };
    const waited = Date.now() - written_at;
    // Before the try: on a full disk, the message would else be sent again and again.
    transaction(() => postpone.run(Date.now() + pauseAfter(waited), id));
    try {
      await carry(parcel, UNHURRIED_MS, ending);
      troubles.delete(parcel.channel);
    } catch (error) {
      if (ending.aborted) return;
      noteTrouble(parcel.channel, error as Error);
      if (!(error instanceof Refused) && waited < DAY_MS) return;
    }
    transaction(() => remove.run(id));
  };

  return {
    reachesPhones: gateway !== undefined,

    send: (message) => {
      if (awaited) return void awaited.push(message);
      const now = Date.now();
      insert.run({ id: randomUUID(), message: JSON.stringify(message), written_at: now, next_try_at: now });
      hasNew = true;
    },

    sendNow: async (work) => {
      const messages: Message[] = [];
      awaited = messages;
      try {
        transaction(work);
      } finally {
        awaited = undefined;
      }
      const tries = messages.map(async (message) => {
        const { channel } = message;
        try {
          await carry({ ...message, id: randomUUID() }, AWAITED_MS);
          troubles.delete(channel);
          return undefined;
        } catch (error) {
          noteTrouble(channel, error as Error);
          return { channel, isRefused: error instanceof Refused };
        }
      });
      const failures = await Promise.all(tries);
      const failed = failures.find((failure) => failure !== undefined);
      if (failed)
        throw new NotSent(failed.channel, {
          isOutage: failures.every((failure) => failure?.isRefused === false),
          isRefused: failures.some((failure) => failure?.isRefused),
        });
    },

    list: () => [],

    keepSending: () => {
      const ending = new AbortController();
      let sending: Promise<void> | undefined;
      const sendDue = async () => {
        try {
          for (let due = selectDue.get(Date.now()); due; due = selectDue.get(Date.now())) {
            await tryWaiting(due, ending.signal);
            if (ending.signal.aborted) return;
          }
        } catch (error) {
          reportFailure('Sending messages', error);
        }
      };
      const look = () => {
        sending ??= sendDue().finally(() => {
          sending = undefined;
        });
      };
      const stopListening = store.afterCommit(() => {
        if (!hasNew) return;
        hasNew = false;
        look();
      });
      const looking = setInterval(look, LOOK_EVERY_MS).unref();
      look();
      return async () => {
        ending.abort();
        clearInterval(looking);
        stopListening();
        await sending;
      };
    },
  };
};
