import type { AuthError } from '@supabase/auth-js';
import { supabase$ } from './supabase';

type Answer = {
  factorId: string;
  code: string;
  /** Of a challenge that has begun; else one begins now. */
  challengeId?: string;
};

/**
 * Shows the service a code of the factor; answers why it was refused. Somebody who looked for the code for longer than
 * the challenge lasted hears nothing of that: the same code answers a new one.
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
