import { clearScreens } from '#/components/layers/clearScreens';
import type { TransferAction } from '#/library/links/applyTransferNotificationAction';
import { createLogger } from '#/library/logging/createLogger';
import { keepLaunchPlace } from './launchPlace';

const logger = createLogger('NativeIntent');

/** Any address that is read as a whole one; only its path and query count. */
const BASE = 'https://app.invalid';

/** Sessions travel in addresses; they must not end in a log. */
export const withoutSecrets = (address: string) =>
  address.replace(/#.*$/s, '#…').replace(/((?:token|code|key|secret)[^=&]*=)[^&]*/gi, '$1…');

const isOAuthCallback = ({ protocol, host, pathname }: URL) =>
  pathname === '/auth/callback' || (protocol === 'quorvelane:' && host === 'auth' && pathname === '/callback');

/** By this the device announces what another application shares: "quorvelane://expo-sharing". */
const isSharedContent = ({ host, pathname }: URL) => host === 'expo-sharing' || pathname === '/expo-sharing';

/** The buttons of the notification about downloads, as "quorvelane://transfers-pause". */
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

/**
 * Where an address that comes from outside leads in the application; null where it leads nowhere, because whoever
 * waits for it takes it.
 */
export const redirectSystemPath = (address: SystemPath): string | null | Promise<string | null> => {
  const place = placeOf(address);
  if (!address.initial) return place && clearScreens().then(() => place);
  keepLaunchPlace(place);
  return place;
};
