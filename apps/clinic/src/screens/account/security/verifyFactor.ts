import type { AuthError } from '@supabase/auth-js';
import { supabase$ } from '../../../library/session/supabase';

/** Shows the service a code of the factor; answers why it was refused. */
export const verifyFactor = async (factorId: string, code: string): Promise<AuthError | null> => {
  const { mfa } = supabase$.peek().auth;
  const challenge = await mfa.challenge({ factorId });
  if (challenge.error) return challenge.error;
  return (await mfa.verify({ factorId, challengeId: challenge.data.id, code })).error;
};
