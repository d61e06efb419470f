import { forgetSession, supabase$ } from './supabase';

/** Ends the expired session before a new sign-in; the local data stays open for the same user. */
export const dropExpiredSessionForReauth = async () => {
  try {
    await supabase$.peek().auth.signOut({ scope: 'local' });
  } finally {
    await forgetSession({ isExpired: true }).catch(() => {});
  }
};
