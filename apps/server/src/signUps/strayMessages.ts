import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Contact } from '../auth/contacts.ts';
import { makePace } from '../limits/makePace.ts';
import type { Services } from '../services.ts';
import { isForInvited, isInvited } from './invitedOnly.ts';

const AT_ONCE = 20;
const ANOTHER_MS = HOUR_MS / 2;

/**
 * Whether a message still goes to a contact that anybody may have named. Where only invited people open accounts, codes
 * to all others are in vain. Some are sent, so that the answer doesn't tell who has an account. But strangers could ask
 * for thousands, until the provider closes the clinic's mailbox, or its gateway has cost a fortune.
 */
export const makeStrayMessages = (services: Pick<Services, 'accounts' | 'rows' | 'publicly'>) => {
  const pace = makePace(AT_ONCE, ANOTHER_MS);
  return (contact: Contact): boolean =>
    !isForInvited(services) ||
    services.accounts.findAccount(contact) !== undefined ||
    isInvited(services.rows, contact) ||
    pace.take('email' in contact ? 'email' : 'phone') === 0;
};
