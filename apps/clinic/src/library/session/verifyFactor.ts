import type { AuthError } from '@supabase/auth-js';
import { supabase$ } from './supabase';

type Answer = {
  factorId: string;
  code: string;
  /** A challenge that has already begun; without it, a new one begins. */
  challengeId?: string;
};

/**
 * Verifies a code of a second factor; resolves to the reason why it was refused, or to null. If the challenge has
 * expired while the user looked for the code, the same code is tried with a new one.
 */
export const verifyFactor = async ({ factorId, code, challengeId }: Answer): Promise<AuthError | null> => {
  const { mfa } = supabase$.peek().auth;
  if (challengeId) {
    const { error } = await mfa.verify({ factorId, challengeId, code });
    if (error?.code !== 'mfa_challenge_expired') return error;
  }
  const challenge = await mfa.challenge({ factorId });
  if (challenge.error) return challenge.error;
  return (await mfa.verify({ factorId, challengeId: challenge.data.id, code })).error;
};
