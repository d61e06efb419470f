/*
 * Gathers what the message limits need to know about somebody who asks for a code. An unknown
 * account ends in the error of `requireAccount`.
 */
import { beganLately } from '../limits/beganLately.ts';
import type { AccountAsker } from '../limits/messageLimits.ts';
import { networkOf } from '../limits/networkOf.ts';
import type { Services } from '../services.ts';
import { factorsOf } from './secondFactors/factors.ts';

type Needs = Pick<Services, 'accounts' | 'store'>;

/** Somebody who is signed in, calls from the address, and has a code sent to the contact. */
export const accountAsker = (
  { accounts, store }: Needs,
  accountId: string,
  address: string,
  contact: string,
): AccountAsker => {
  const { email, phone } = accounts.provenContactsOf(accountId);
  // The phone of a second factor need not be the account's own number. Contacts are compared as
  // they are, so `contact` must come in its stored form.
  const isFactor = factorsOf(store)
    .list(accountId)
    .some((factor) => factor.status === 'verified' && factor.phone === contact);
  return {
    accountId,
    network: networkOf(address),
    isOwnContact: isFactor || contact === email || contact === phone,
    isYoung: beganLately(accounts.requireAccount(accountId)),
  };
};
