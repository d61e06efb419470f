/*
 * Builds sessions for tests, whose unsigned token can be decoded like a real one.
 */
import type { AuthSession } from './state';

/**
 * Parts of a JWT carry no padding. `btoa` throws on characters beyond Latin-1, so user ids must
 * stay within it.
 */
const encode = (value: unknown) => btoa(JSON.stringify(value)).replaceAll('=', '');

/** A session for tests, with a readable access token. */
export const makeSession = (userId: string, expiresAt = Date.now() / 1000 + 3600) => {
  const token = `${encode({ alg: 'none' })}.${encode({ sub: userId, exp: expiresAt, email: `${userId}@clinic.test` })}.x`;
  return {
    access_token: token,
    refresh_token: `refresh-${userId}`,
    expires_at: expiresAt,
    expires_in: 3600,
    token_type: 'bearer',
    user: { id: userId },
  } as AuthSession;
};
