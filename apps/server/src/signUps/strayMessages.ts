import { HOUR_MS } from '@quorvelane/domain/durations';
import { makePace } from '../limits/makePace.ts';
import type { Stranger } from '../limits/messageLimits.ts';
import { paidMessagesOf } from '../limits/paidMessages.ts';
import { type Counts, takeEach } from '../limits/takeEach.ts';
import type { Services } from '../services.ts';
import { isForInvited, openCodes } from './invitedOnly.ts';

const EMAILS_OF_NETWORK = 100;
const ANOTHER_EMAIL_MS = 1000;

/** Each network has a quarter of the room at most: a stranger on one must leave some to new colleagues elsewhere. */
const IN_VAIN = 80;
const IN_VAIN_OF_NETWORK = 20;
const ANOTHER_IN_VAIN_MS = HOUR_MS / 2;

/**
 * How many codes strangers have sent to contacts that they name. Thousands would cost a fortune, or have the provider
 * close the mailbox. Where only invited people open accounts, there is less room, since codes to all others are in vain;
 * but each invitation by a code gives as much again, as its new colleague may have any address.
 *
 * Every code takes from the room, also one to a known contact: what is left must not tell who has an account.
 */
export const makeStrayMessages = (services: Pick<Services, 'rows' | 'publicly' | 'store'>) => {
  const { rows, publicly, store } = services;
  const emails = makePace('codes by e-mail, one network', EMAILS_OF_NETWORK, ANOTHER_EMAIL_MS, { isKeyTold: true });
  const inVain = makePace('codes to people who may not be invited', IN_VAIN, ANOTHER_IN_VAIN_MS);
  const inVainOfNetwork = makePace(
    'codes to people who may not be invited, one network',
    IN_VAIN_OF_NETWORK,
    ANOTHER_IN_VAIN_MS,
  );
  const paidMessages = paidMessagesOf(store);

  const roomsFor = (kind: 'email' | 'phone', network: string): Counts[] => {
    if (isForInvited(services)) {
      return ['', ...openCodes(rows)].map((code) => [
        [inVainOfNetwork, `${kind} ${code} ${network}`],
        [inVain, `${kind} ${code}`],
      ]);
    }
    if (kind === 'email') return [[[emails, network]]];
    return [publicly ? paidMessages.toAnybody(network, true) : []];
  };

  /** What was counted; undefined when there is no room left. */
  return (kind: 'email' | 'phone', { network, device }: Stranger): Counts | undefined =>
    device ? [] : roomsFor(kind, network).find((counts) => takeEach(counts) === 0);
};
