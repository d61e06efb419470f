import { clearScreens } from '#/components/layers/clearScreens';
import type { TransferAction } from '#/library/links/applyTransferNotificationAction';
import { createLogger } from '#/library/logging/createLogger';
import { keepLaunchPlace } from './launchPlace';

const logger = createLogger('NativeIntent');

/** A base for parsing relative addresses. Only path and query are used. */
const BASE = 'https://app.invalid';

/** Removes tokens from an address, so that no session ends up in a log. */
export const withoutSecrets = (address: string) =>
  address.replace(/#.*$/s, '#…').replace(/((?:token|code|key|secret)[^=&]*=)[^&]*/gi, '$1…');

const isOAuthCallback = ({ protocol, host, pathname }: URL) =>
  pathname === '/auth/callback' || (protocol === 'quorvelane:' && host === 'auth' && pathname === '/callback');

/** Whether another application shares something, which the system announces as "quorvelane://expo-sharing". */
const isSharedContent = ({ host, pathname }: URL) => host === 'expo-sharing' || pathname === '/expo-sharing';

/** The action of a button in the notification about transfers, as in "quorvelane://transfers-pause". */
const transferActionOf = ({ host, pathname }: URL): TransferAction | undefined =>
  (['pause', 'resume'] as const).find(
    (action) => host === `transfers-${action}` || pathname === `/transfers-${action}`,
  );

const applyInBackground = async (action: TransferAction) => {
  try {
    const { applyTransferNotificationAction } = await import('#/library/links/applyTransferNotificationAction');
    await applyTransferNotificationAction(action);
  } catch (error) {
    logger.warn('transfer notification action failed', error);
  }
};

type SystemPath = { path: string; initial: boolean };

const placeOf = ({ path, initial }: SystemPath): string | null => {
  try {
    logger.log(`redirectSystemPath path=${withoutSecrets(path)} initial=${initial}`);
    const url = new URL(path, BASE);
    const transferAction = transferActionOf(url);
    if (transferAction) {
      logger.log(`download notification action: ${transferAction}`);
      void applyInBackground(transferAction);
      return null;
    }
    if (isOAuthCallback(url)) {
      logger.log('OAuth callback — handled by the auth session');
      return null;
    }
    if (isSharedContent(url)) {
      logger.log('share intent → /patients');
      return '/patients';
    }
    if (url.searchParams.get('kind') === 'widget') {
      logger.log('widget tap → /appointments');
      return '/appointments';
    }
    logger.log(`preserving deep link ${url.pathname}`);
    return url.pathname + url.search;
  } catch (error) {
    logger.warn('redirectSystemPath threw, falling back to /', error instanceof Error ? error.name : error);
    return '/';
  }
};

/** The page for an address from outside of the application; null for one that is handled elsewhere. */
export const redirectSystemPath = (address: SystemPath): string | null | Promise<string | null> => {
  const place = placeOf(address);
  if (!address.initial) return place && clearScreens().then(() => place);
  keepLaunchPlace(place);
  return place;
};
