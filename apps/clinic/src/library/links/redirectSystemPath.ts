import { createLogger } from '../logging/createLogger';

const logger = createLogger('NativeIntent');

/** Any address that is read as a whole one; only its path and query count. */
const BASE = 'https://app.invalid';

/** Sessions travel in addresses; they must not end in a log. */
export const withoutSecrets = (address: string) =>
  address.replace(/#.*$/s, '#…').replace(/((?:token|code|key|secret)[^=&]*=)[^&]*/gi, '$1…');

const isOAuthCallback = ({ protocol, host, pathname }: URL) =>
  pathname === '/auth/callback' || (protocol === 'quorvelane:' && host === 'auth' && pathname === '/callback');

/**
 * Where an address that comes from outside leads in the application; null where it leads nowhere, because whoever
 * waits for it takes it.
 */
export const redirectSystemPath = ({ path, initial }: { path: string; initial: boolean }): string | null => {
  try {
    logger.log(`redirectSystemPath path=${withoutSecrets(path)} initial=${initial}`);
    const url = new URL(path, BASE);
    if (isOAuthCallback(url)) {
      logger.log('OAuth callback — handled by the auth session');
      return null;
    }
    logger.log(`preserving deep link ${url.pathname}`);
    return url.pathname + url.search;
  } catch (error) {
    logger.warn('redirectSystemPath threw, falling back to /', error instanceof Error ? error.name : error);
    return '/';
  }
};
