import { generateKeyPairSync, randomUUID } from 'node:crypto';
import { type JWK, jwtVerify, SignJWT } from 'jose';
import type { Store } from '../store/store.ts';
import { makeKnownTokens } from './knownTokens.ts';

/** How and when a person proved who they are: `timestamp` in seconds. */
export type AuthenticationMethod = { method: string; timestamp: number };

export type AssuranceLevel = 'aal1' | 'aal2';

export type AccessClaims = {
  sub: string;
  session_id: string;
  aal: AssuranceLevel;
  amr: AuthenticationMethod[];
  /** The account has a second factor: below "aal2" the session still owes it. */
  mfa_enabled: boolean;
  /** See `SessionFacts`. Tokens of earlier builds don't have it. */
  opened_by?: string | null;
  exp: number;
};

const AUDIENCE = 'authenticated';

const makeSigningKey = () => {
  const { privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  return JSON.stringify({ ...privateKey.export({ format: 'jwk' }), kid: randomUUID(), alg: 'ES256', use: 'sig' });
};

/**
 * Signs and verifies access tokens (JWT) with a key that is stored in the database, so that they stay valid after a
 * restart.
 */
export const makeAccessTokens = (store: Store) => {
  const privateKey = JSON.parse(store.remember('signing_key', makeSigningKey)) as JWK;
  const { d: _secret, ...publicKey } = privateKey;
  const known = makeKnownTokens<AccessClaims>();
  /** Without what the token also tells of the account: tens of thousands are kept. */
  const keep = (token: string, { sub, session_id, aal, amr, mfa_enabled, opened_by, exp }: AccessClaims): void =>
    known.add(token, { sub, session_id, aal, amr, mfa_enabled, opened_by, exp }, exp);

  return {
    publicKey,

    sign: async (allClaims: AccessClaims & Record<string, unknown>, issuer: string): Promise<string> => {
      const { sub, exp, ...claims } = allClaims;
      const token = await new SignJWT({ ...claims, role: AUDIENCE })
        .setProtectedHeader({ alg: 'ES256', kid: privateKey.kid, typ: 'JWT' })
        .setSubject(sub)
        .setAudience(AUDIENCE)
        .setIssuer(issuer)
        .setIssuedAt()
        .setExpirationTime(exp)
        .sign(privateKey);
      keep(token, allClaims);
      return token;
    },

    /** What a genuine token says that was signed or checked before. */
    find: known.find,

    /** The issuer is not compared: it changes with the port. */
    verify: async (token: string): Promise<AccessClaims | undefined> => {
      const claims = known.find(token);
      if (claims) return claims;
      try {
        const { payload } = await jwtVerify<AccessClaims>(token, publicKey, {
          algorithms: ['ES256'],
          audience: AUDIENCE,
          requiredClaims: ['sub', 'session_id', 'exp'],
        });
        keep(token, payload);
        return payload;
      } catch {
        return undefined;
      }
    },
  };
};
