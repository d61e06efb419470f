import { DAY_MS } from '@quorvelane/domain/durations';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import type { Services } from '../services.ts';
import type { Account, Session } from './accounts.ts';
import { contactOf } from './contacts.ts';
import { identitiesOf } from './identities.ts';
import { contactEndedMessage, waysInEndedMessage } from './messages.ts';
import { passkeysOf } from './passkeys/passkeys.ts';
import { vouchedContactsOf } from './vouchedContacts.ts';

/**
 * Removes what opens the account without a code to one of its contacts (password, passkeys, linked accounts), and
 * returns whether there was anything.
 */
export const endOtherWays = (
  { accounts, store }: Services,
  { id, password_hash }: Account,
  address: string,
): boolean => {
  const passkeys = passkeysOf(store);
  const identities = identitiesOf(store);
  const ownPasskeys = passkeys.list(id);
  // Accounts with this address stay: the provider has confirmed that they belong to whoever reads it.
  const linked = identities.list(id).filter(({ email }) => foldEmail(email) !== address);
  if (password_hash) accounts.removePassword(id);
  for (const passkey of ownPasskeys) passkeys.remove(id, passkey.id);
  for (const identity of linked) identities.remove(identity.id);
  return Boolean(password_hash) || ownPasskeys.length + linked.length > 0;
};

/** Whoever has used an account for so long knows what opens it: nobody has just led them into it. */
const SETTLED_AFTER_MS = 30 * DAY_MS;

/**
 * For a person who gets into a clinic themselves, by an invitation or by opening their first. An operator may have made
 * their account with a stranger's address and a number of his own: the stranger signs in by the address, joins a
 * clinic, and the operator would still come in by his number and read all its patients. So of the contacts that
 * operators gave, only the one by which this very session was opened stays.
 *
 * Whoever came in by the other one before may have left a password, a passkey or an account with Google behind: these
 * go with it. Where it is not known how the session was opened, only a contact goes that nobody has ever proved to be
 * theirs.
 *
 * Most such accounts are honest, and both contacts the same person's. So nothing changes for those who have long come
 * in by the contact that would stay, and devices on which they did so stay signed in. Clinics that operators make for
 * somebody don't come this way: both contacts keep opening them, as people were told.
 */
export const keepOwnWayIn = (
  services: Services,
  { userId, sessionId }: Pick<Session, 'userId' | 'sessionId'>,
): void => {
  const { accounts, outbox, store } = services;
  const vouched = vouchedContactsOf(store);
  const givenContacts = vouched.of(userId);
  if (givenContacts.length === 0) return;

  const account = accounts.requireAccount(userId);
  const proven = accounts.provenContactsOf(userId);
  const opener = accounts.openerOf(sessionId);
  const isKnown = opener !== null && [account.email, account.phone].includes(opener);
  // A password proves nothing here: whoever left one could otherwise pass for the reader of the contact, and have it
  // all declared theirs.
  const isReader = isKnown && !accounts.assuranceOf(sessionId).amr.some(({ method }) => method === 'password');

  const foreign = givenContacts.find(({ kind, is_proven }) => {
    const other = kind === 'email' ? 'phone' : 'email';
    return isKnown ? account[other] === opener : !is_proven && proven[other];
  });
  const kept = foreign && account[foreign.kind === 'email' ? 'phone' : 'email'];
  const keptSince = kept && accounts.firstEntryBy(userId, kept);
  if (keptSince && Date.now() - Date.parse(keptSince) > SETTLED_AFTER_MS) return;

  store.transaction(() => {
    if (foreign && kept) {
      const address = account[foreign.kind];
      const ended = address ? contactOf(address) : undefined;
      // True also if somebody came in by a contact that was removed since.
      const hadVisitors = isKnown && accounts.wasOpenedOtherwise(userId, opener);
      const hasEndedOthers = hadVisitors && endOtherWays(services, account, opener);
      accounts.removeContact(userId, foreign.kind);
      if (isReader || !isKnown) vouched.remove(userId, foreign.kind);
      if (ended || hadVisitors) accounts.endSessions(userId, { except: sessionId, keepReaderOf: kept });
      if (ended || hasEndedOthers) outbox.send(waysInEndedMessage(contactOf(kept), ended, hasEndedOthers));
      if (ended) outbox.send(contactEndedMessage(ended, contactOf(kept)));
    }
    // What is left is the person's own from now on.
    if (isReader) for (const { kind, is_proven } of givenContacts) if (is_proven) vouched.remove(userId, kind);
  });
};
