import type { GateDecision } from '@quorvelane/superadmin-db/signUpGate';
import { perStore } from '../store/perStore.ts';

export type SignUpRow = {
  account_id: string;
  email: string | null;
  phone: string | null;
  /** Where the request came from. */
  address: string | null;
  browser: string | null;
  created_at: string;
  /** Null for accounts from before the gate. */
  decision: GateDecision | null;
};

/** How and where people opened their accounts. Those that were made for somebody are not among them. */
export const signUpsOf = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists sign_ups (
      account_id text primary key,
      email text,
      phone text,
      address text,
      browser text,
      created_at text not null
    ) strict;
  `);
  const columns = sqlite.pragma('table_info(sign_ups)') as { name: string }[];
  if (!columns.some(({ name }) => name === 'decision')) sqlite.exec('alter table sign_ups add column decision text');
  const select = sqlite.prepare<[string], SignUpRow>('select * from sign_ups where account_id = ?');
  const insert = sqlite.prepare<SignUpRow>(`
    insert into sign_ups (account_id, email, phone, address, browser, created_at, decision)
    values (@account_id, @email, @phone, @address, @browser, @created_at, @decision)
  `);
  const remove = sqlite.prepare('delete from sign_ups where account_id = ?');
  return {
    find: (accountId: string) => select.get(accountId),
    add: (signUp: SignUpRow): void => void insert.run(signUp),
    remove: (accountId: string): void => void remove.run(accountId),
  };
});
