/*
 * Stores passkeys as rows of the SQLite table `passkeys` and gives them back as `Passkey` objects.
 * All statements are prepared when the store's object is built, and its methods share them. Writes
 * run inside `transaction`, reads do not. A passkey is looked up by its credential id, but changed
 * or removed by its own `id`, which `add` draws at random.
 */
import { randomUUID } from 'node:crypto';
import type { JWK } from 'jose';
import { perStore } from '../../store/perStore.ts';
import type { NewPasskey } from './credentials.ts';

export type Passkey = NewPasskey & {
  id: string;
  accountId: string;
  friendlyName: string;
  createdAt: string;
  lastUsedAt: string | null;
};

type PasskeyRow = {
  id: string;
  account_id: string;
  credential_id: string;
  public_key: string;
  sign_count: number;
  friendly_name: string;
  created_at: string;
  last_used_at: string | null;
};

const DEFAULT_NAME = 'مفتاح مرور';

/**
 * The key is a JSON text in its column; `add` writes it with `JSON.stringify`, so both sides must
 * change together.
 */
const toPasskey = (row: PasskeyRow): Passkey => ({
  id: row.id,
  accountId: row.account_id,
  credentialId: row.credential_id,
  publicKey: JSON.parse(row.public_key) as JWK,
  signCount: row.sign_count,
  friendlyName: row.friendly_name,
  createdAt: row.created_at,
  lastUsedAt: row.last_used_at,
});

export const passkeysOf = perStore(({ sqlite, transaction }) => {
  // `add` writes UTC times as ISO strings of equal length, so sorting them as text puts the oldest
  // first.
  const selectAll = sqlite.prepare<[string], PasskeyRow>(
    'select * from passkeys where account_id = ? order by created_at',
  );
  const select = sqlite.prepare<[string], PasskeyRow>('select * from passkeys where credential_id = ?');
  // No columns are named, so the values go in by position: their order must stay that of the
  // table's columns.
  const insert = sqlite.prepare<PasskeyRow>(`
    insert into passkeys values (
      @id, @account_id, @credential_id, @public_key, @sign_count, @friendly_name, @created_at, @last_used_at
    )
  `);
  // Overwrites the count without comparing it; the comparison with the former one is in
  // `checkPasskey`.
  const noteUse = sqlite.prepare('update passkeys set sign_count = ?, last_used_at = ? where id = ?');
  // With the account in the condition, the id of another account's passkey matches no row, and the
  // caller gets false.
  const rename = sqlite.prepare('update passkeys set friendly_name = ? where id = ? and account_id = ?');
  const remove = sqlite.prepare('delete from passkeys where id = ? and account_id = ?');

  return {
    list: (accountId: string): Passkey[] => selectAll.all(accountId).map(toPasskey),
    find: (credentialId: string): Passkey | undefined => {
      const row = select.get(credentialId);
      return row && toPasskey(row);
    },
    add: (accountId: string, { credentialId, publicKey, signCount }: NewPasskey): Passkey => {
      const row: PasskeyRow = {
        id: randomUUID(),
        account_id: accountId,
        credential_id: credentialId,
        public_key: JSON.stringify(publicKey),
        sign_count: signCount,
        friendly_name: DEFAULT_NAME,
        created_at: new Date().toISOString(),
        last_used_at: null,
      };
      transaction(() => insert.run(row));
      return toPasskey(row);
    },
    noteUse: (id: string, signCount: number) =>
      void transaction(() => noteUse.run(signCount, new Date().toISOString(), id)),
    /** False when the account has no such passkey. */
    rename: (accountId: string, id: string, name: string): boolean =>
      transaction(() => rename.run(name, id, accountId).changes > 0),
    remove: (accountId: string, id: string): boolean => transaction(() => remove.run(id, accountId).changes > 0),
  };
});
