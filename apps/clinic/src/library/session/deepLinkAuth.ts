import { when } from '@legendapp/state';
import { AuthApiError } from '@supabase/auth-js';
import { links } from '#/device/links';
import { createLogger } from '../logging/createLogger';
import { agreeToOpenSession } from './agreeToOpenSession';
import { forgetProviderPage } from './begunSignIn';
import { extractAuthParams } from './extractAuthParams';
import { deepLinkAuthPending$, session$ } from './state';
import { supabase$ } from './supabase';

const LAUNCH_LINK_DEADLINE_MS = 10_000;

const logger = createLogger('DeepLinkAuth');

export type AuthDeepLinkResult =
  /** The link has nothing to do with signing in, or the user refused it. */
  | { status: 'no_tokens' }
  /** The user gave up on the provider's page. */
  | { status: 'cancelled' }
  | { status: 'error'; error: unknown }
  | { status: 'session_set'; type?: string };

const complete = async (url: string): Promise<AuthDeepLinkResult> => {
  try {
    const { access_token, refresh_token, type, error_description, error_code } = extractAuthParams(url);
    if (error_description || error_code) forgetProviderPage();
    if (error_code === 'access_denied') return { status: 'cancelled' };
    if (error_description || error_code) {
      logger.warn('Auth deep link contained an error', { error_description, error_code });
      const error = new AuthApiError(error_description || error_code || '', 400, error_code);
      return { status: 'error', error };
    }
    if (!access_token || !refresh_token) return { status: 'no_tokens' };
    await when(() => session$.get() !== undefined);
    if (!(await agreeToOpenSession(session$.peek(), access_token))) return { status: 'no_tokens' };
    const { error } = await supabase$.peek().auth.setSession({ access_token, refresh_token });
    if (error) {
      logger.error('supabase.auth.setSession failed for deep link', error);
      return { status: 'error', error };
    }
    logger.log('Session established from auth deep link', { type });
    return { status: 'session_set', type };
  } catch (error) {
    logger.error('processAuthDeepLink threw', error);
    return { status: 'error', error };
  }
};

let last: { url: string; result: Promise<AuthDeepLinkResult> } | undefined;

/** Completes the sign-in of a link. A link may be reported twice, but is completed once. */
export const processAuthDeepLink = (url: string | null | undefined): Promise<AuthDeepLinkResult> => {
  if (!url) return Promise.resolve({ status: 'no_tokens' });
  if (last?.url !== url) last = { url, result: complete(url) };
  return last.result;
};

const completeLaunchLink = async (): Promise<AuthDeepLinkResult> => {
  deepLinkAuthPending$.set(true);
  const timer = setTimeout(() => {
    if (!deepLinkAuthPending$.peek()) return;
    logger.warn('getInitialURL still unsettled — releasing the auth gate');
    deepLinkAuthPending$.set(false);
  }, LAUNCH_LINK_DEADLINE_MS);
  try {
    const result = await processAuthDeepLink(await links.initial());
    // As after a browser's "back" from the provider's page.
    if (result.status === 'no_tokens') forgetProviderPage();
    return result;
  } catch (error) {
    logger.error('getInitialURL failed', error);
    return { status: 'error', error };
  } finally {
    clearTimeout(timer);
    deepLinkAuthPending$.set(false);
  }
};

let launchLink: Promise<AuthDeepLinkResult> | undefined;

/** Follows the links that open the application, beginning with the one that launched it. */
export const initDeepLinkAuth = (): Promise<AuthDeepLinkResult> => {
  if (!launchLink) {
    links.subscribe(async (url) => {
      // The clinic's pages stay open for somebody who is signed in, with all that they have typed.
      const isSigningIn = !session$.peek() && Boolean(extractAuthParams(url).access_token);
      if (isSigningIn) deepLinkAuthPending$.set(true);
      await processAuthDeepLink(url);
      if (isSigningIn) deepLinkAuthPending$.set(false);
    });
    launchLink = completeLaunchLink();
  }
  return launchLink;
};

let isLaunchFailureTold = false;

/** Why the link that launched the application was refused, for the first screen that can say so. */
export const takeLaunchFailure = async (): Promise<unknown> => {
  const result = await initDeepLinkAuth();
  if (result.status !== 'error' || isLaunchFailureTold) return undefined;
  isLaunchFailureTold = true;
  return result.error;
};
