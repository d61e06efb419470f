import type { AuthError } from '@supabase/auth-js';
import { supabase$ } from '#/library/session/supabase';

/**
 * Whether a code was refused only since it has been used, and the account has the contact by now: the answer to the
 * first confirmation may have been lost on its way.
 */
export const isConfirmedAlready = async (
  { code }: AuthError,
  contact: { email: string } | { phone: string },
): Promise<boolean> => {
  if (code !== 'otp_expired') return false;
  const { user } = (await supabase$.peek().auth.getUser()).data;
  return 'email' in contact ? user?.email === contact.email : `+${user?.phone}` === contact.phone;
};
