import { NotSent } from '../outbox/outbox.ts';
import type { Services } from '../services.ts';
import { AuthError } from './AuthError.ts';
import type { Contact } from './contacts.ts';
import type { Issued } from './oneTimeCodes.ts';

/** Refuses before a code is counted that can't be sent. */
export const demandWayTo = ({ outbox }: Pick<Services, 'outbox'>, contact: Contact): void => {
  if ('email' in contact || outbox.reachesPhones) return;
  throw new AuthError(400, 'phone_provider_disabled', 'Messages to numbers cannot be sent');
};

/**
 * Runs `issue` in a transaction, and waits until its messages have left: whoever looks for a code hears if none will
 * come. It is forgotten then, and another can be asked for at once. While no message leaves at all, nobody's tries are used
 * up.
 *
 * What is sent in the place of a code, since there is no account, must be sent here, too: the answers would else differ.
 */
export const sendCodes = async (
  services: Pick<Services, 'outbox'>,
  contact: Contact,
  issue: () => readonly (Issued | undefined)[],
): Promise<void> => {
  demandWayTo(services, contact);
  let issued: ReturnType<typeof issue> = [];
  try {
    await services.outbox.sendNow(() => {
      issued = issue();
    });
  } catch (error) {
    if (!(error instanceof NotSent)) throw error;
    for (const code of issued) code?.forget(error);
    if (error.channel !== 'email')
      throw new AuthError(422, 'sms_send_failed', 'Error sending the message to the number');
    // During an outage, nobody should look for the fault in their address.
    throw error.isRefused
      ? new AuthError(422, 'email_address_not_authorized', 'The mail server refuses this address')
      : new AuthError(422, 'email_send_failed', 'Error sending the e-mail');
  }
};
