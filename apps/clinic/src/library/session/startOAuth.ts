import { authBrowser } from '../../device/authBrowser';
import { processAuthDeepLink } from './deepLinkAuth';
import { supabase$ } from './supabase';

export type Provider = 'google' | 'apple';
export type OAuthOutcome = 'signed_in' | 'redirected' | 'cancelled';

/** Signs in with an account that the person has elsewhere. */
export const startOAuth = async (provider: Provider): Promise<OAuthOutcome> => {
  const { data, error } = await supabase$.peek().auth.signInWithOAuth({
    provider,
    options: { redirectTo: authBrowser.returnAddress(), skipBrowserRedirect: true },
  });
  if (error) throw error;
  if (!data.url) throw new Error(`No authorize URL returned for ${provider}`);
  const ending = await authBrowser.open(data.url);
  if (ending === null) return 'cancelled';
  if (ending === 'redirected') return ending;
  const result = await processAuthDeepLink(ending);
  if (result.status === 'error') throw result.error;
  if (result.status === 'no_tokens') throw new Error(`OAuth callback for ${provider} carried no session`);
  return 'signed_in';
};
