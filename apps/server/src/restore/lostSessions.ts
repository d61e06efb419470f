import { perStore } from '../store/perStore.ts';
import { serverStarts } from './serverStarts.ts';

/**
 * Sessions that began after the copy from which the server was restored. Their devices have work that is nowhere else,
 * and genuine tokens, since the copy has the keys: these open the session again (see `sessions.ts`).
 *
 * Whether such a session was ended on the former server, nobody can know. Whoever has to fear that ends all sessions, or
 * sets a new password: then none of that account comes back.
 */
export const lostSessionsOf = perStore((store) => {
  // Made-up members of a copied clinic have no account.
  const end = store.sqlite.prepare<{ accountId: string; now: number }>(`
    insert into ended_sessions select id, @now from accounts where id = @accountId
    on conflict do update set began_until = excluded.began_until
  `);
  const findEnd = store.sqlite
    .prepare<[string], number>('select began_until from ended_sessions where account_id = ?')
    .pluck();

  return {
    /** Whether the session of a genuine token is unknown only because it was lost. `beganAt`: in seconds. */
    has: (beganAt: number): boolean => serverStarts(store).hadNone(beganAt),
    /** Whether the account's sessions of that time were ended since. */
    isEnded: (accountId: string, beganAt: number): boolean => beganAt <= (findEnd.get(accountId) ?? 0),
    /** For an account whose other sessions end. */
    endAll: (accountId: string): void => void end.run({ accountId, now: Math.floor(Date.now() / 1000) }),
  };
});
