import { jwtVerify, SignJWT } from 'jose';
import { makeKnownTokens } from '../../auth/knownTokens.ts';
import { serverStarts, streamKeyOf } from '../../restore/serverStarts.ts';
import { perStore } from '../../store/perStore.ts';

export type StreamToken = {
  userId: string;
  sessionId: string;
  /** A banned user learns of the ban, and nothing else; this holds also when the session has ended. */
  isForBanned: boolean;
  /** Seconds since the epoch. */
  expiresAt: number;
};

const AUDIENCE = 'sync';
/** Devices ask for a new token half a minute before the end: a short life would make them ask without pause. */
const TOKEN_SECONDS = 3600;

/**
 * Tokens that open the sync stream; a session's own token does not, since it may still owe a second factor. They end
 * with the server's run: a device learns from its next one that the server was started again.
 */
export const streamTokensOf = perStore((store) => {
  const key = streamKeyOf(store);
  const start = serverStarts(store).current;
  const known = makeKnownTokens<StreamToken>();
  return {
    sign: async ({ userId, sessionId, isForBanned }: Omit<StreamToken, 'expiresAt'>) => {
      const expiresAt = Math.floor(Date.now() / 1000) + TOKEN_SECONDS;
      const token = await new SignJWT({ session_id: sessionId, banned: isForBanned, start })
        .setProtectedHeader({ alg: 'HS256' })
        .setSubject(userId)
        .setAudience(AUDIENCE)
        .setExpirationTime(expiresAt)
        .sign(key);
      known.add(token, { userId, sessionId, isForBanned, expiresAt }, expiresAt);
      return { token, expiresAt: new Date(expiresAt * 1000) };
    },
    find: known.find,
    verify: async (token: string): Promise<StreamToken | undefined> => {
      const found = known.find(token);
      if (found) return found;
      try {
        const { payload } = await jwtVerify(token, key, { algorithms: ['HS256'], audience: AUDIENCE });
        if (payload.start !== start) return undefined;
        return {
          userId: String(payload.sub),
          sessionId: String(payload.session_id),
          isForBanned: payload.banned === true,
          expiresAt: Number(payload.exp),
        };
      } catch {
        return undefined;
      }
    },
  };
});
