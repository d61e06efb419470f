import { randomUUID } from 'node:crypto';
import { perStore } from '../store/perStore.ts';

export type Provider = 'google' | 'apple';

/** An account with Google or Apple that opens one here. */
export type ProviderIdentity = {
  id: string;
  provider: Provider;
  /** The person's lasting id with the provider. */
  subject: string;
  account_id: string;
  email: string;
  name: string | null;
  created_at: string;
  last_sign_in_at: string;
};

export const identitiesOf = perStore(({ sqlite, transaction }) => {
  const selectAll = sqlite.prepare<[string], ProviderIdentity>(
    'select * from provider_identities where account_id = ? order by created_at',
  );
  const select = sqlite.prepare<[string, string], ProviderIdentity>(
    'select * from provider_identities where provider = ? and subject = ?',
  );
  const insert = sqlite.prepare<ProviderIdentity>(`
    insert into provider_identities
    values (@id, @provider, @subject, @account_id, @email, @name, @created_at, @last_sign_in_at)
  `);
  const noteSignIn = sqlite.prepare('update provider_identities set last_sign_in_at = ? where id = ?');
  const remove = sqlite.prepare('delete from provider_identities where id = ?');

  return {
    list: (accountId: string) => selectAll.all(accountId),
    find: (provider: Provider, subject: string) => select.get(provider, subject),
    add: (identity: Pick<ProviderIdentity, 'provider' | 'subject' | 'account_id' | 'email' | 'name'>) => {
      const now = new Date().toISOString();
      transaction(() => insert.run({ ...identity, id: randomUUID(), created_at: now, last_sign_in_at: now }));
    },
    noteSignIn: (id: string) => void transaction(() => noteSignIn.run(new Date().toISOString(), id)),
    remove: (id: string) => void transaction(() => remove.run(id)),
  };
});
