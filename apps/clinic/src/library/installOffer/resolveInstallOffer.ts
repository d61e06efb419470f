import { IOS_TESTFLIGHT_URL } from '../environment/buildSettings';
import { downloadSectionOf } from '../environment/resolveDownloadWebsite';
import type { DeviceFamily } from './detectDevice';
import type { InstalledRelatedApps } from './installedApps';
import { PLAY_LISTING_PUBLISHED, PLAY_STORE_URL } from './stores';

/** How the application comes onto this device. */
export type InstallOffer =
  | { kind: 'none' | 'pwa-prompt' | 'ios-instructions' }
  | { kind: 'android-download' | 'android-open' | 'ios-testflight'; url: string };
export type InstallOfferKind = InstallOffer['kind'];

export type InstallOfferInputs = {
  isWeb: boolean;
  isStandalone: boolean;
  device: DeviceFamily;
  hasPwaPrompt: boolean;
  /** Null until the browser has answered. */
  installedApps: InstalledRelatedApps | null;
  androidInstallUrl: string | null;
  testFlightUrl?: string;
};

const NONE: InstallOffer = { kind: 'none' };

const NATIVE_APP_SCHEME = 'quorvelane';

/** Opens a page in the application that is installed beside the browser. */
export const nativeAppUrl = (path = '/') => `${NATIVE_APP_SCHEME}://${path.startsWith('/') ? '' : '/'}${path}`;

type AndroidPlaces = { website: string | null; domain: string; playListingPublished?: boolean };

export const resolveAndroidInstallUrl = ({
  website,
  domain,
  playListingPublished = PLAY_LISTING_PUBLISHED,
}: AndroidPlaces): string | null =>
  // The store does not serve Syria.
  playListingPublished && domain === 'net' ? PLAY_STORE_URL : downloadSectionOf(website);

/** What rail, menu and first steps offer: nothing once the application is there in any form. */
export const resolveInstallOffer = ({
  isWeb,
  isStandalone,
  device,
  hasPwaPrompt,
  installedApps,
  androidInstallUrl,
  testFlightUrl = IOS_TESTFLIGHT_URL,
}: InstallOfferInputs): InstallOffer => {
  if (!isWeb || isStandalone) return NONE;
  if (device === 'desktop') return hasPwaPrompt ? { kind: 'pwa-prompt' } : NONE;
  if (device === 'android') {
    if (!installedApps || !androidInstallUrl) return NONE;
    const isInstalled = installedApps.native === 'installed' || installedApps.web === 'installed';
    return isInstalled ? NONE : { kind: 'android-download', url: androidInstallUrl };
  }
  return device === 'iphone' && testFlightUrl
    ? { kind: 'ios-testflight', url: testFlightUrl }
    : { kind: 'ios-instructions' };
};

/**
 * The banner above the clinic's pages. On Android it recommends the native application also to those who have installed
 * the page, and leads those into it who have it.
 */
export const resolveInstallBanner = ({
  currentPath,
  ...inputs
}: InstallOfferInputs & { currentPath?: string }): InstallOffer => {
  const { isWeb, device, installedApps, androidInstallUrl } = inputs;
  if (!isWeb || device === 'desktop') return NONE;
  if (device !== 'android') return resolveInstallOffer(inputs);
  if (installedApps?.native === 'installed') return { kind: 'android-open', url: nativeAppUrl(currentPath) };
  return installedApps && androidInstallUrl ? { kind: 'android-download', url: androidInstallUrl } : NONE;
};

/** Whether to show a QR code, by which somebody at a computer gets the application on their phone. */
export const shouldShowPhoneQr = ({ isWeb, device }: Pick<InstallOfferInputs, 'isWeb' | 'device'>) =>
  isWeb && device === 'desktop';
