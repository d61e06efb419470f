import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Contact } from '../auth/contacts.ts';
import { makePace } from '../limits/makePace.ts';
import type { Services } from '../services.ts';
import { isForInvited, isInvited, openCodes } from './invitedOnly.ts';

const AT_ONCE = 20;
const ANOTHER_MS = HOUR_MS / 2;

/**
 * Whether a message still goes to a contact that anybody may have named. Where only invited people open accounts, codes
 * to all others are in vain. Some are sent, so that the answer doesn't tell who has an account. But strangers could ask
 * for thousands, until the provider closes the clinic's mailbox, or its gateway has cost a fortune.
 *
 * Each invitation by a code gives as many again: its new colleague may have any address.
 */
export const makeStrayMessages = (services: Pick<Services, 'accounts' | 'rows' | 'publicly'>) => {
  const pace = makePace(AT_ONCE, ANOTHER_MS);
  return (contact: Contact): boolean => {
    const { accounts, rows } = services;
    if (!isForInvited(services) || accounts.findAccount(contact) || isInvited(rows, contact)) return true;
    const kind = 'email' in contact ? 'email' : 'phone';
    return [...openCodes(rows), ''].some((code) => pace.take(`${kind} ${code}`) === 0);
  };
};
