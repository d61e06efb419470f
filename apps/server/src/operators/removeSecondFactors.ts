import { makeAccounts } from '../auth/accounts.ts';
import { changeWaysIn } from '../auth/changeWaysIn.ts';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import { makePostOffice } from '../outbox/makePostOffice.ts';
import { makeOutbox } from '../outbox/outbox.ts';
import { makeRows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';
import { accountNamed } from './accountCommand.ts';
import { platformHistoryOf } from './platformHistory.ts';

/** On a clinic's server, what this leaves there is sent by the server itself. */
const outboxOf = (store: Store) => {
  const isForClinics = store.sqlite.prepare("select 1 from server_values where name = 'public_url'").get();
  return isForClinics
    ? makePostOffice(store, { mail: () => Promise.reject(new Error('Only the server sends')) })
    : makeOutbox(store);
};

/**
 * For somebody who has lost all of them. Every session ends: the lost phone may have one, and others wait that a thief
 * of the password has opened, which would owe nothing more. Returns how many factors the account had.
 */
export const removeSecondFactors = (store: Store, name: string): number => {
  const userId = accountNamed(store, name);
  const factors = factorsOf(store);
  if (!factors.hasVerified(userId)) throw new Error(`The account of ${name} has no second factor.`);
  const accounts = makeAccounts({ store, rows: makeRows(store), origin: () => '' });
  const known = factors.list(userId);
  changeWaysIn({ accounts, outbox: outboxOf(store), store }, userId, 'second_factors_removed', () => {
    for (const { id } of known) factors.remove(id);
    accounts.endSessions(userId);
    const event = { action: 'npm run remove-second-factors', target: userId, reason: null, details: {} };
    platformHistoryOf(store).note({ actor_id: 'command line', ...event });
  });
  return known.filter(({ status }) => status === 'verified').length;
};
