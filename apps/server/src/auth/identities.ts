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

/**
 * The accounts with Google and Apple that open one here. Those that were unlinked are remembered with the account: they
 * would else come back by themselves, since the first sign-in finds the account by its address.
 */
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
  const keepOut = sqlite.prepare(`
    insert or ignore into unlinked_identities
    select account_id, provider, subject from provider_identities where id = ?
  `);
  const selectUnlinked = sqlite
    .prepare<[string, string], string>('select account_id from unlinked_identities where provider = ? and subject = ?')
    .pluck();
  const letIn = sqlite.prepare(
    'delete from unlinked_identities where account_id = @account_id and provider = @provider and subject = @subject',
  );

  return {
    list: (accountId: string) => selectAll.all(accountId),
    find: (provider: Provider, subject: string) => select.get(provider, subject),
    add: (identity: Pick<ProviderIdentity, 'provider' | 'subject' | 'account_id' | 'email' | 'name'>) => {
      const now = new Date().toISOString();
      transaction(() => {
        letIn.run(identity);
        insert.run({ ...identity, id: randomUUID(), created_at: now, last_sign_in_at: now });
      });
    },
    noteSignIn: (id: string) => void transaction(() => noteSignIn.run(new Date().toISOString(), id)),
    remove: (id: string): void =>
      transaction(() => {
        keepOut.run(id);
        remove.run(id);
      }),
    /**
     * Whether the identity was taken out, and may come back only from within: out of this account or, where its address
     * is nobody's, out of any. There the address has changed meanwhile, and a new, empty account would look as if all
     * data were lost.
     */
    isUnlinked: (provider: Provider, subject: string, ownerId: string | undefined): boolean => {
      const accountIds = selectUnlinked.all(provider, subject);
      return ownerId ? accountIds.includes(ownerId) : accountIds.length > 0;
    },
  };
});
