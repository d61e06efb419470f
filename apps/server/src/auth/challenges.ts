import { randomBytes } from 'node:crypto';
import { perStore } from '../store/perStore.ts';

type ChallengePurpose = 'second_factor' | 'passkey_sign_in' | 'passkey_registration' | 'identity_link';

const LIFETIME_MS = 5 * 60_000;

/** Steps that must end soon with an answer to exactly this beginning. The id is random, and is the challenge. */
export const challengesOf = perStore(({ sqlite, transaction }) => {
  sqlite.exec(`
    create table if not exists auth_challenges (
      id text primary key, purpose text not null, subject text, expires_at integer not null
    ) strict, without rowid;
  `);
  const insert = sqlite.prepare('insert into auth_challenges values (?, ?, ?, ?)');
  const removeOld = sqlite.prepare('delete from auth_challenges where expires_at <= ?');
  const remove = sqlite.prepare('delete from auth_challenges where id = ?');
  const select = sqlite.prepare<[string, string, number], { subject: string | null }>(
    'select subject from auth_challenges where id = ? and purpose = ? and expires_at > ?',
  );

  return {
    /** `subject`: the factor, account or session that it is about. */
    begin: (purpose: ChallengePurpose, subject?: string): { id: string; expiresAt: number } => {
      const id = randomBytes(32).toString('base64url');
      const now = Date.now();
      transaction(() => {
        removeOld.run(now);
        insert.run(id, purpose, subject ?? null, now + LIFETIME_MS);
      });
      return { id, expiresAt: now + LIFETIME_MS };
    },
    find: (purpose: ChallengePurpose, id: string) => select.get(id, purpose, Date.now()),
    end: (id: string): void => void transaction(() => remove.run(id)),
  };
});
