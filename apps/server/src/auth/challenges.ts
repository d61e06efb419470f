import { randomBytes } from 'node:crypto';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

type ChallengePurpose =
  | 'second_factor'
  | 'passkey_sign_in'
  | 'passkey_registration'
  | 'identity_link'
  | 'calendar_link'
  | 'drive_link'
  | 'backup_download';

const LIFETIME_MS = 5 * MINUTE_MS;
const LONGER_LIFETIMES_MS: Partial<Record<ChallengePurpose, number>> = {
  /** As long as a code that was sent to a phone: a new challenge would send another one in its place. */
  second_factor: 15 * MINUTE_MS,
  /** A broken download goes on with the same address. */
  backup_download: 15 * MINUTE_MS,
};

/**
 * Random challenges for steps of two requests, such as a passkey's: the second request must answer the first, before it
 * expires.
 */
export const challengesOf = perStore(({ sqlite, transaction }) => {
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
      const expiresAt = now + (LONGER_LIFETIMES_MS[purpose] ?? LIFETIME_MS);
      transaction(() => {
        removeOld.run(now);
        insert.run(id, purpose, subject ?? null, expiresAt);
      });
      return { id, expiresAt };
    },
    find: (purpose: ChallengePurpose, id: string) => select.get(id, purpose, Date.now()),
    end: (id: string): void => void transaction(() => remove.run(id)),
  };
});
