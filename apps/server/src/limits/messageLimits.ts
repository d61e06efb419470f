import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { TooManyTries } from '../auth/AuthError.ts';
import { perStore } from '../store/perStore.ts';
import { makePace } from './makePace.ts';
import { paidMessagesOf } from './paidMessages.ts';
import { type Counts, giveBackEach, takeEach } from './takeEach.ts';

/** Somebody who isn't signed in, or still owes the second factor. */
export type Stranger = {
  network: string;
  /** A device on which the account concerned was open before. */
  device?: string;
  /** Set when strangers have asked for too many codes: a new colleague must not use up their own tries then. */
  isInCrowd?: boolean;
};

/** Somebody who is signed in, and has a message sent to a contact. */
export type AccountAsker = {
  accountId: string;
  network: string;
  /** Whether the account has confirmed that the contact is its own. */
  isOwnContact: boolean;
  /** Anybody can open accounts, and have them write to strangers. */
  isYoung: boolean;
};

export type Asker = Stranger | AccountAsker;

const PER_ASKER = 30;
const PER_YOUNG_ASKER = 10;
/** Fewer than a contact gets: one stranger must not use them up. */
const PER_ASKER_AND_CONTACT = 6;
const PER_CONTACT = 10;
/** Before the last code is over: its owner then always has one to enter. */
const ANOTHER_OF_STRANGERS_MS = 6 * MINUTE_MS;

/** In an outage, so many tries at once, and then one after each pause: it holds nobody up for long once it is over. */
const PER_ASKER_IN_OUTAGE = 20;
const ANOTHER_IN_OUTAGE_MS = MINUTE_MS;

/** Others elsewhere have used up what a contact gets: whoever asks now is not to blame. */
export class UsedUpByOthers extends TooManyTries {}

const isPaid = (contact: string) => !contact.includes('@');

const tooMany = (wait: number, contact: string, Refusal = TooManyTries) =>
  new Refusal(wait, isPaid(contact) ? 'over_sms_send_rate_limit' : 'over_email_send_rate_limit');

/**
 * How many codes and notices people can have sent. The limits are for those who ask. One contact gets only so many in an
 * hour as well, since strangers could ask from everywhere; then the last code that came is good for whoever asks next.
 * That room isn't its owner's: devices on which the account was open before have their own, and so has an account for
 * the contacts that it has confirmed.
 */
export const messageLimitsOf = perStore((store) => {
  const perAsker = makePace('messages that one asks for', PER_ASKER, HOUR_MS / PER_ASKER);
  const perYoungAsker = makePace('messages to others, of a new account', PER_YOUNG_ASKER, HOUR_MS / PER_YOUNG_ASKER);
  const perPair = makePace(
    'messages to one contact that one asks for',
    PER_ASKER_AND_CONTACT,
    HOUR_MS / PER_ASKER_AND_CONTACT,
  );
  const perContact = makePace('messages to one contact from accounts of others', PER_CONTACT, HOUR_MS / PER_CONTACT);
  const perContactOfStrangers = makePace(
    'codes to one contact that strangers ask for',
    PER_CONTACT,
    ANOTHER_OF_STRANGERS_MS,
  );
  // Whoever knows the password of an account without a second factor can make themselves many known devices.
  const perKnownContact = makePace('codes to one contact that known devices ask for', PER_ASKER, HOUR_MS / PER_ASKER);
  const paidMessages = paidMessagesOf(store);
  const inVain = makePace('messages that could not be sent', PER_ASKER_IN_OUTAGE, ANOTHER_IN_OUTAGE_MS);

  const toOwner = (contact: string, isStranger = false): Counts =>
    isPaid(contact) ? paidMessages.toOwner(isStranger) : [];

  const countsOf = (kind: string, contact: string, asker: Asker): Counts => {
    if ('accountId' in asker) {
      const { accountId, network, isOwnContact, isYoung } = asker;
      if (isOwnContact) return [[perAsker, accountId], ...toOwner(contact)];
      return [
        [isYoung ? perYoungAsker : perAsker, `${accountId} elsewhere`],
        [perPair, `${accountId} ${contact}`],
        // Whatever it is for: else each kind of message would get through to the same stranger.
        [perContact, `${isYoung ? 'young' : 'known'} accounts ${contact}`],
        ...(isPaid(contact) ? paidMessages.toAnybody(network, isYoung) : []),
      ];
    }
    const { network, device, isInCrowd } = asker;
    if (device) {
      return [[perAsker, device], [perPair, `${kind} ${device} ${contact}`], ...toOwner(contact)];
    }
    if (isInCrowd) return [];
    return [
      [perPair, `${kind} ${network} ${contact}`],
      // Only who knows the password gets there. Others name any number, and are judged where they do.
      ...(kind === 'second_factor' ? toOwner(contact, true) : []),
    ];
  };

  const countsOfOthers = (kind: string, contact: string, { device, isInCrowd }: Stranger): Counts =>
    device
      ? [[perKnownContact, `${kind} ${contact}`]]
      : [[perContactOfStrangers, `${kind} ${contact}${isInCrowd ? ' in a crowd' : ''}`]];

  return {
    /**
     * Counts a message of this kind, or throws when no more may be sent. For a stranger, `contact` may be the id of what
     * the message is about.
     *
     * Returns what takes the count back after an outage: its length is no fault of whoever waits.
     */
    take: (kind: string, contact: string, asker: Asker): (() => void) => {
      const who = 'accountId' in asker ? asker.accountId : (asker.device ?? `${asker.network} ${contact}`);
      const waitForService = inVain.refusal(who);
      if (waitForService) throw tooMany(waitForService, contact);
      const counts = countsOf(kind, contact, asker);
      const wait = takeEach(counts);
      if (wait) throw tooMany(wait, contact);
      const ofOthers = 'accountId' in asker ? [] : countsOfOthers(kind, contact, asker);
      const waitForOthers = takeEach(ofOthers);
      if (waitForOthers) {
        giveBackEach(counts);
        throw tooMany(waitForOthers, contact, UsedUpByOthers);
      }
      return () => {
        giveBackEach([...counts, ...ofOthers]);
        inVain.count(who);
      };
    },
  };
});
