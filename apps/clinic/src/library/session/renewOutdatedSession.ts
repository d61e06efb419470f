import type { User } from '@supabase/auth-js';
import { session$ } from './state';
import { supabase$ } from './supabase';

const describe = ({ email, phone, factors = [] }: User) =>
  JSON.stringify([email, phone, factors.filter(({ status }) => status === 'verified').map(({ id }) => id)]);

/**
 * Renews the session if it names other contacts or second factors than the account has by now: it would go on naming
 * them for up to an hour.
 */
export const renewOutdatedSession = async (account: User): Promise<void> => {
  const held = session$.peek()?.user;
  if (held && describe(held) !== describe(account)) await supabase$.peek().auth.refreshSession();
};
