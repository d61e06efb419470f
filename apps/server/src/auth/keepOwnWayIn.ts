import { foldEmail } from '@quorvelane/domain/foldEmail';
import type { Services } from '../services.ts';
import type { Account, Session } from './accounts.ts';
import { contactOf } from './contacts.ts';
import { identitiesOf } from './identities.ts';
import { waysInEndedMessage } from './messages.ts';
import { passkeysOf } from './passkeys/passkeys.ts';
import { vouchedContactsOf } from './vouchedContacts.ts';

/** All that opens the account without a code to one of its contacts; whether there was any. */
export const endOtherWays = (
  { accounts, store }: Services,
  { id, password_hash }: Account,
  address: string,
): boolean => {
  const passkeys = passkeysOf(store);
  const identities = identitiesOf(store);
  const ownPasskeys = passkeys.list(id);
  // The provider has confirmed that it belongs to whoever reads the address.
  const linked = identities.list(id).filter(({ email }) => foldEmail(email) !== address);
  if (password_hash) accounts.removePassword(id);
  for (const passkey of ownPasskeys) passkeys.remove(id, passkey.id);
  for (const identity of linked) identities.remove(identity.id);
  return Boolean(password_hash) || ownPasskeys.length + linked.length > 0;
};

/**
 * For a person who gets into a clinic themselves, by an invitation or by opening one. An operator may have made their
 * account with a stranger's address and a number of his own: the stranger signs in by the address, joins a clinic, and the
 * operator would still come in by his number and read all its patients. So of the contacts that operators gave, only the
 * one by which this very session was opened stays.
 *
 * Whoever came in by the other one before may have left a password, a passkey or an account with Google behind: these go
 * with it. Where it is not known how the session was opened, only a contact goes that nobody has ever proved to be theirs.
 *
 * Clinics that operators make for somebody don't come this way: both contacts keep opening them, as people were told.
 */
export const keepOwnWayIn = (
  services: Services,
  { userId, sessionId }: Pick<Session, 'userId' | 'sessionId'>,
): void => {
  const { accounts, outbox, store } = services;
  const vouched = vouchedContactsOf(store);
  const given = vouched.of(userId);
  if (given.length === 0) return;

  const account = accounts.requireAccount(userId);
  const proven = accounts.provenContactsOf(userId);
  const opener = accounts.openerOf(sessionId);
  const isKnown = opener !== null && [account.email, account.phone].includes(opener);
  const foreign = given.find(({ kind, is_proven }) => {
    const other = kind === 'email' ? 'phone' : 'email';
    return isKnown ? account[other] === opener : !is_proven && proven[other];
  });

  store.transaction(() => {
    if (foreign) {
      const ended = account[foreign.kind];
      // Also when the contact was taken away again after it had served.
      const hadVisitors = isKnown && accounts.wasOpenedOtherwise(userId, opener);
      const hasEndedOthers = hadVisitors && endOtherWays(services, account, opener);
      accounts.removeContact(userId, foreign.kind);
      vouched.remove(userId, foreign.kind);
      if (ended || hadVisitors) accounts.endSessions(userId, { except: sessionId });
      if (ended || hasEndedOthers) {
        const kept = (foreign.kind === 'email' ? account.phone : account.email) as string;
        outbox.send(waysInEndedMessage(contactOf(kept), ended ? contactOf(ended) : undefined, hasEndedOthers));
      }
    }
    // What is left is the person's own from now on.
    if (isKnown) for (const { kind, is_proven } of given) if (is_proven) vouched.remove(userId, kind);
  });
};
