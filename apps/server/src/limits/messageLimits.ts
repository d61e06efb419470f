import { HOUR_MS } from '@quorvelane/domain/durations';
import { TooManyTries } from '../auth/AuthError.ts';
import { perStore } from '../store/perStore.ts';
import { makeTryLimit } from './tryLimit.ts';

/** Somebody who has a message sent, or tries something that could be a guess. */
export type Asker = {
  /** The account that is signed in, or else the network. */
  key: string;
  /** Whether it is a network, which a whole clinic may share. */
  isShared?: boolean;
  /** A device on which the account concerned was opened before; only it has this mark. */
  device?: string;
};

const PER_NETWORK = 100;
const PER_ASKER = 30;
/** Fewer than a contact gets: one stranger must not use them up. */
const PER_ASKER_AND_CONTACT = 6;
const PER_CONTACT = 10;

/**
 * How many codes and notices people can have sent in an hour. The limits are for those who ask. One contact gets only
 * so many of a kind as well, since strangers could ask from everywhere; devices that its owner has used before are no
 * strangers, and have room of their own.
 */
export const messageLimitsOf = perStore(() => {
  const perNetwork = makeTryLimit(PER_NETWORK, HOUR_MS);
  const perAsker = makeTryLimit(PER_ASKER, HOUR_MS);
  const perPair = makeTryLimit(PER_ASKER_AND_CONTACT, HOUR_MS);
  const perContact = makeTryLimit(PER_CONTACT, HOUR_MS);

  return {
    /** Counts a message of this kind, or throws when no more may be sent. */
    take: (kind: string, contact: string, { key, isShared, device }: Asker): void => {
      const asker = device ?? key;
      const wait =
        (isShared && !device ? perNetwork : perAsker).take(asker) ||
        perPair.take(`${kind} ${asker} ${contact}`) ||
        (device ? 0 : perContact.take(`${kind} ${contact}`));
      if (!wait) return;
      throw new TooManyTries(wait, contact.includes('@') ? 'over_email_send_rate_limit' : 'over_sms_send_rate_limit');
    },
  };
});
