import { MINUTE_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';
import { makePace } from './makePace.ts';
import type { Counts } from './takeEach.ts';

/** A new clinic has 40 members, who may all confirm their numbers on the same morning, some of them twice. */
const OF_NETWORK = 50;
/** For several such clinics. */
const OF_SERVER = 200;
const ANOTHER_MS = 5 * MINUTE_MS;
/** To the numbers of accounts: more than the members of 20 clinics need who all sign in by code. */
const TO_OWNERS = 1000;
const ANOTHER_TO_OWNERS_MS = MINUTE_MS;

/**
 * Messages to numbers cost money, and anybody can name a number, or open accounts that do. So strangers together, on
 * however many networks, have 200 sent at once, and then 12 an hour: fewer than 500 on the first day, and 288 on others.
 * Accounts that are older than two weeks have as much room of their own.
 *
 * Codes to the number of an account go on then, but not without end, since it may be a stranger who asks.
 */
export const paidMessagesOf = perStore(() => {
  const whose = { isKeyTold: true };
  const ofNetwork = makePace('messages to numbers, one network', OF_NETWORK, ANOTHER_MS, whose);
  const ofServer = makePace('messages to numbers', OF_SERVER, ANOTHER_MS, whose);
  const toOwners = makePace('messages to numbers of accounts', TO_OWNERS, ANOTHER_TO_OWNERS_MS, whose);
  return {
    /** For a message to a number that whoever asks has not confirmed. */
    toAnybody: (network: string, isYoung: boolean): Counts => {
      const askers = isYoung ? 'strangers' : 'known accounts';
      return [
        [ofNetwork, `${askers} at ${network}`],
        [ofServer, askers],
      ];
    },
    /** For a message to the number of an account. Strangers must not use up the room of who is at home there. */
    toOwner: (isStranger: boolean): Counts => [[toOwners, isStranger ? 'strangers' : 'known devices']],
  };
});
