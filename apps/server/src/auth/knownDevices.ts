import { createHmac, randomBytes } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Context } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { decodeJwt } from 'jose';
import { perStore } from '../store/perStore.ts';
import type { AccessClaims } from './accessTokens.ts';
import { sameText } from './sameText.ts';
import { factorsOf } from './secondFactors/factors.ts';
import type { SessionAnswer } from './sessions.ts';

/** No browser keeps a cookie for longer. */
const KEPT_SECONDS = (400 * DAY_MS) / 1000;

/**
 * Tells devices on which an account was open before from those of strangers, who could else use up the tries of its
 * owner. The mark is a cookie, which names the session that was open. It opens nothing, and stays when its device signs
 * out.
 *
 * Whoever knows the password could collect marks, and with each of them the room for more guesses. So one counts only
 * for a session that has shown all that the account asks for now, and only until the session is ended from elsewhere.
 */
export const knownDevicesOf = perStore((store) => {
  const key = store.remember('known_device_key', () => randomBytes(32).toString('base64url'));
  const sign = (...parts: string[]) => createHmac('sha256', key).update(JSON.stringify(parts)).digest('base64url');
  const nameOf = (accountId: string) => `known_${sign(accountId).slice(0, 16)}`;
  const factors = factorsOf(store);
  const selectLevel = store.sqlite
    .prepare<[string, string], AccessClaims['aal']>(
      `select aal from sessions
       where id = ? and account_id = ? and coalesce(end_reason, '') not in ('revoked', 'token_stolen')`,
    )
    .pluck();

  const owesNothing = (accountId: string, sessionId: string): boolean => {
    const level = selectLevel.get(sessionId, accountId);
    return level === 'aal2' || (level === 'aal1' && !factors.hasVerified(accountId));
  };

  return {
    /** The session in the device's cookie; undefined for a device that the account doesn't know. */
    find: (c: Context, accountId: string | undefined): string | undefined => {
      if (!accountId) return undefined;
      const [sessionId = '', signature = ''] = getCookie(c, nameOf(accountId))?.split('.') ?? [];
      const isGenuine = sessionId && sameText(signature, sign(accountId, sessionId));
      return isGenuine && owesNothing(accountId, sessionId) ? sessionId : undefined;
    },

    /** Marks the device that gets this answer, if its session owes nothing more. */
    remember: (c: Context, { access_token, user }: SessionAnswer): void => {
      const { session_id } = decodeJwt<AccessClaims>(access_token);
      if (!owesNothing(user.id, session_id)) return;
      setCookie(c, nameOf(user.id), `${session_id}.${sign(user.id, session_id)}`, {
        path: '/auth/v1',
        maxAge: KEPT_SECONDS,
        httpOnly: true,
        sameSite: 'Strict',
        secure: new URL(c.req.url).protocol === 'https:',
      });
    },
  };
});
