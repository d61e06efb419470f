import { perStore } from '../store/perStore.ts';

export type ContactKind = 'email' | 'phone';

/**
 * Contacts that operators gave to accounts. Those that they confirmed in the owner's place are good for signing in, but
 * prove nothing until a code sent there was entered: an operator could else make up an account with a stranger's
 * address, and join a clinic by the stranger's invitation. Proved or not, they stay marked until `keepOwnWayIn` has
 * judged them.
 */
export const vouchedContactsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], { kind: ContactKind; is_proven: 0 | 1 }>(
    'select kind, is_proven from vouched_contacts where account_id = ?',
  );
  const add = sqlite.prepare('insert or replace into vouched_contacts (account_id, kind) values (?, ?)');
  const prove = sqlite.prepare('update vouched_contacts set is_proven = 1 where account_id = ? and kind = ?');
  const remove = sqlite.prepare('delete from vouched_contacts where account_id = ? and kind = ?');

  return {
    of: (accountId: string) => select.all(accountId),
    add: (accountId: string, kind: ContactKind): void => void add.run(accountId, kind),
    prove: (accountId: string, kind: ContactKind): void => void prove.run(accountId, kind),
    remove: (accountId: string, kind: ContactKind): void => void remove.run(accountId, kind),
  };
});
