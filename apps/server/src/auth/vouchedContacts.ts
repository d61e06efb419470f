import { perStore } from '../store/perStore.ts';

type Kind = 'email' | 'phone';

/**
 * Contacts that an operator confirmed in their owner's place. They are good for signing in, but prove nothing: an
 * operator could else make up an account with a stranger's address, and join a clinic by the stranger's invitation.
 */
export const vouchedContactsOf = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists vouched_contacts (
      account_id text not null references accounts (id) on delete cascade,
      kind text not null,
      primary key (account_id, kind)
    ) strict, without rowid;
  `);
  const select = sqlite.prepare<[string], Kind>('select kind from vouched_contacts where account_id = ?').pluck();
  const insert = sqlite.prepare('insert or ignore into vouched_contacts values (?, ?)');
  const remove = sqlite.prepare('delete from vouched_contacts where account_id = ? and kind = ?');

  return {
    of: (accountId: string): Kind[] => select.all(accountId),
    set: (accountId: string, kind: Kind, isVouched: boolean): void =>
      void (isVouched ? insert : remove).run(accountId, kind),
  };
});
