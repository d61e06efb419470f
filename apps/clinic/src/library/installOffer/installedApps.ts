/*
 * Turns the browser's list of related applications into one finding for the native form and one
 * for the web form. A list gives a definite finding for both; "unknown" is left for a browser
 * without the method and for a call that fails, so that callers need not catch anything.
 */
import { ANDROID_PACKAGE_ID } from './stores';

type Finding = 'installed' | 'not-detected' | 'unknown';
/** Which forms of the application the browser knows to be on the device. */
export type InstalledRelatedApps = { native: Finding; web: Finding };

export const UNKNOWN_INSTALLED_APPS: InstalledRelatedApps = { native: 'unknown', web: 'unknown' };

type RelatedApp = { platform?: string; id?: string };

export const classifyRelatedApps = (apps: readonly RelatedApp[]): InstalledRelatedApps => {
  const find = (matches: (app: RelatedApp) => boolean) => (apps.some(matches) ? 'installed' : 'not-detected');
  return {
    native: find(({ platform, id }) => platform === 'play' && id === ANDROID_PACKAGE_ID),
    web: find(({ platform }) => platform === 'webapp'),
  };
};

type Asked = { getInstalledRelatedApps?: () => Promise<RelatedApp[] | undefined> };

/** The browser answers for the applications that manifest.json names. */
export const queryInstalledApps = async (
  navigator: Asked | undefined = globalThis.navigator as Asked | undefined,
): Promise<InstalledRelatedApps> => {
  if (!navigator?.getInstalledRelatedApps) return UNKNOWN_INSTALLED_APPS;
  try {
    // Awaited inside the `try`, so that a rejected promise ends in the `catch`, too. An undefined
    // answer becomes an empty list.
    return classifyRelatedApps((await navigator.getInstalledRelatedApps()) ?? []);
  } catch {
    return UNKNOWN_INSTALLED_APPS;
  }
};
