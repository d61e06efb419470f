import type { Session } from '@supabase/auth-js';
import { readTokenClaims } from './readTokenClaims';

type Level = 'aal1' | 'aal2' | null;

/** The authenticator assurance level that the session has, and the highest that it can reach: `aal2` is two factors. */
export const assuranceLevelsOf = (session: Session | null | undefined): { currentLevel: Level; nextLevel: Level } => {
  if (!session) return { currentLevel: null, nextLevel: null };
  const { aal } = readTokenClaims(session.access_token);
  const currentLevel = aal === 'aal1' || aal === 'aal2' ? aal : null;
  const hasFactor = session.user.factors?.some(({ status }) => status === 'verified');
  return { currentLevel, nextLevel: hasFactor ? 'aal2' : currentLevel };
};

/** Whether the second factor is still owed. */
export const needsMfaVerification = (session: Session | null | undefined) => {
  const { currentLevel, nextLevel } = assuranceLevelsOf(session);
  return nextLevel === 'aal2' && currentLevel !== 'aal2';
};
