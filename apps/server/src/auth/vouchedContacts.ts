import { perStore } from '../store/perStore.ts';

export type ContactKind = 'email' | 'phone';

/**
 * Contacts that operators gave to accounts. Those that they confirmed in the owner's place are good for signing in, but
 * prove nothing until a code sent there was entered: an operator could else make up an account with a stranger's address,
 * and join a clinic by the stranger's invitation. Proved or not, they stay marked until `keepOwnWayIn` has judged them.
 */
export const vouchedContactsOf = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists vouched_contacts (
      account_id text not null references accounts (id) on delete cascade,
      kind text not null,
      is_proven integer not null default 0,
      primary key (account_id, kind)
    ) strict, without rowid;
  `);
  const columns = sqlite.pragma('table_info(vouched_contacts)') as { name: string }[];
  if (!columns.some(({ name }) => name === 'is_proven')) {
    sqlite.exec('alter table vouched_contacts add column is_proven integer not null default 0');
  }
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
