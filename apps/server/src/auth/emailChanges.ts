import { DAY_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

export type EmailChange = {
  account_id: string;
  email: string;
  /** Both addresses must agree: a stolen session alone must not take the account away. */
  is_old_confirmed: 0 | 1;
  is_new_confirmed: 0 | 1;
  created_at: number;
};

const LIFETIME_MS = DAY_MS;

/** Changes of address that wait to be confirmed. */
export const emailChangesOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string, number], EmailChange>(
    'select * from email_changes where account_id = ? and created_at > ?',
  );
  const write = sqlite.prepare<EmailChange>(`
    insert or replace into email_changes
    values (@account_id, @email, @is_old_confirmed, @is_new_confirmed, @created_at)
  `);
  const remove = sqlite.prepare('delete from email_changes where account_id = ?');

  return {
    find: (accountId: string) => select.get(accountId, Date.now() - LIFETIME_MS),
    write: (change: EmailChange) => void transaction(() => write.run(change)),
    remove: (accountId: string) => void transaction(() => remove.run(accountId)),
  };
});
