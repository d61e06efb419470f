import { authBrowser } from '#/device/authBrowser';
import { forgetProviderPage, noteProviderPage } from './begunSignIn';
import { processAuthDeepLink } from './deepLinkAuth';
import { supabase$ } from './supabase';

export type Provider = 'google' | 'apple';
export type OAuthOutcome = 'signed_in' | 'redirected' | 'cancelled';

type Start = {
  provider: Provider;
  /** "link" adds the provider's account to the one that is signed in. */
  intent: 'sign_in' | 'link';
  returnPath: string;
};

/** Signs in with an account at Google or Apple, or links it to the user's account. */
export const startOAuth = async ({ provider, intent, returnPath }: Start): Promise<OAuthOutcome> => {
  const { auth } = supabase$.peek();
  const request = {
    provider,
    options: { redirectTo: authBrowser.returnAddress(returnPath), skipBrowserRedirect: true },
  };
  const { data, error } = await (intent === 'link' ? auth.linkIdentity(request) : auth.signInWithOAuth(request));
  if (error) throw error;
  if (!data.url) throw new Error(`No authorize URL returned for ${provider}`);
  // Whoever is signed in comes back with the same account, for which nobody is asked.
  if (intent === 'sign_in') noteProviderPage();
  const ending = await authBrowser.open(data.url, forgetProviderPage);
  if (ending === null) {
    forgetProviderPage();
    return 'cancelled';
  }
  if (ending === 'redirected') return ending;
  const result = await processAuthDeepLink(ending);
  if (result.status === 'cancelled') return 'cancelled';
  if (result.status === 'error') throw result.error;
  if (result.status === 'no_tokens') throw new Error(`OAuth callback for ${provider} carried no session`);
  return 'signed_in';
};
