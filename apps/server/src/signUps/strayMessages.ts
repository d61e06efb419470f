import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Contact } from '../auth/contacts.ts';
import { makePace } from '../limits/makePace.ts';
import type { Stranger } from '../limits/messageLimits.ts';
import { paidMessagesOf } from '../limits/paidMessages.ts';
import { giveBackEach, takeEach } from '../limits/takeEach.ts';
import type { Services } from '../services.ts';
import { isForInvited, isInvited, openCodes } from './invitedOnly.ts';

const AT_ONCE = 20;
const ANOTHER_MS = HOUR_MS / 2;

type Judged = {
  isSent: boolean;
  /** For a message that could not be sent in an outage. */
  giveBack(): void;
};

const WELCOME: Judged = { isSent: true, giveBack: () => {} };

/**
 * Whether a message still goes to a contact that anybody may have named. Where only invited people open accounts, codes
 * to all others are in vain. Some are sent, so that the answer doesn't tell who has an account. But strangers could ask
 * for thousands, until the provider closes the clinic's mailbox, or its gateway has cost a fortune.
 *
 * Each invitation by a code gives as many again: its new colleague may have any address.
 *
 * Where anybody opens accounts, this concerns only numbers, for what messages to them cost.
 */
export const makeStrayMessages = (services: Pick<Services, 'accounts' | 'rows' | 'publicly' | 'store'>) => {
  const pace = makePace(AT_ONCE, ANOTHER_MS);
  const paidMessages = paidMessagesOf(services.store);

  const judgePaid = ({ network, device, isYoung = true }: Stranger): Judged => {
    if (device || !isYoung) return WELCOME;
    const counts = paidMessages(network, isYoung);
    return { isSent: takeEach(counts) === 0, giveBack: () => giveBackEach(counts) };
  };

  return (contact: Contact, asker: Stranger): Judged => {
    const { accounts, rows, publicly } = services;
    if (publicly?.signUp === 'open' && 'phone' in contact) return judgePaid(asker);
    if (!isForInvited(services) || accounts.findAccount(contact) || isInvited(rows, contact)) return WELCOME;
    const kind = 'email' in contact ? 'email' : 'phone';
    const room = [...openCodes(rows), ''].map((code) => `${kind} ${code}`).find((key) => pace.take(key) === 0);
    return { isSent: room !== undefined, giveBack: () => room && pace.giveBack(room) };
  };
};
