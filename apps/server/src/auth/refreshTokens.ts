import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Store } from '../store/store.ts';

/** Which renewal of a session a refresh token belongs to. */
export type Renewal = { sessionId: string; renewals: number };

/** Refresh tokens are not stored. Each one contains what it renews, and is signed with a key of this database. */
export const makeRefreshTokens = (store: Store) => {
  const key = store.remember('refresh_token_key', () => randomBytes(32).toString('base64url'));
  const sealOf = (text: string) => createHmac('sha256', key).update(text).digest();

  return {
    write: ({ sessionId, renewals }: Renewal): string => {
      const text = `${sessionId}.${renewals}`;
      return `${text}.${sealOf(text).toString('base64url')}`;
    },
    read: (token: string): Renewal | undefined => {
      const [sessionId = '', renewals = '', seal = ''] = token.split('.');
      const expected = sealOf(`${sessionId}.${renewals}`);
      const actual = Buffer.from(seal, 'base64url');
      if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return undefined;
      return { sessionId, renewals: Number(renewals) };
    },
  };
};
