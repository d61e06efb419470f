import { createHmac, randomBytes } from 'node:crypto';
import type { Store } from '../store/store.ts';
import type { AssuranceLevel, AuthenticationMethod } from './accessTokens.ts';
import { sameText } from './sameText.ts';

/** Whose a session is, and what was shown for it: all that a restored server needs to open it again. */
export type SessionFacts = {
  account_id: string;
  aal: AssuranceLevel;
  amr: AuthenticationMethod[];
  /** The address or number by which somebody came in; null where that is not known. */
  opened_by: string | null;
};

/** Which renewal of a session a refresh token belongs to. Tokens of earlier builds have no `facts`. */
export type Renewal = { sessionId: string; renewals: number; facts?: SessionFacts };

/**
 * Refresh tokens are not stored. Each one contains what it renews, and is signed with a key of this database. Earlier
 * builds read only its first three parts: whoever goes back to one signs nobody out.
 */
export const makeRefreshTokens = (store: Store) => {
  const key = store.remember('refresh_token_key', () => randomBytes(32).toString('base64url'));
  const sealOf = (text: string) => createHmac('sha256', key).update(text).digest('base64url');

  return {
    write: ({ sessionId, renewals, facts }: Required<Renewal>): string => {
      const renewal = `${sessionId}.${renewals}`;
      const text = `${renewal}.${sealOf(renewal)}.${Buffer.from(JSON.stringify(facts)).toString('base64url')}`;
      return `${text}.${sealOf(text)}`;
    },
    read: (token: string): Renewal | undefined => {
      const [sessionId = '', renewals = '', seal = '', facts = '', factsSeal = ''] = token.split('.');
      const renewal = `${sessionId}.${renewals}`;
      if (!sameText(seal, sealOf(renewal))) return undefined;
      const hasFacts = sameText(factsSeal, sealOf(`${renewal}.${seal}.${facts}`));
      return {
        sessionId,
        renewals: Number(renewals),
        facts: hasFacts ? JSON.parse(Buffer.from(facts, 'base64url').toString()) : undefined,
      };
    },
  };
};
