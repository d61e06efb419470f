import { identity } from '#/device/identity';

export type DeviceFamily = 'android' | 'iphone' | 'ipad' | 'desktop';

type Page = { navigator?: { standalone?: boolean }; matchMedia?: (query: string) => { matches: boolean } };

const OWN_WINDOW = ['standalone', 'minimal-ui', 'window-controls-overlay', 'fullscreen'];

/** Whether the page runs as an installed application, in a window of its own. */
export const detectStandalone = (page: Page | undefined = globalThis as Page): boolean => {
  if (page?.navigator?.standalone === true) return true;
  return OWN_WINDOW.some((mode) => {
    try {
      return page?.matchMedia?.(`(display-mode: ${mode})`).matches ?? false;
    } catch {
      return false;
    }
  });
};

export const detectDeviceFamily = (
  os: string | undefined = identity.device.os,
  touchPoints: number = globalThis.navigator?.maxTouchPoints ?? 0,
  userAgent: string = globalThis.navigator?.userAgent ?? '',
): DeviceFamily => {
  if (os === 'Android') return 'android';
  if (os === 'iOS') return /iphone|ipod/i.test(userAgent) ? 'iphone' : 'ipad';
  // Browsers on an iPad say that it is a Mac, but no Mac has a touch screen.
  const isTouchedMac = /^mac ?os$/i.test(os ?? '') && touchPoints > 0;
  return os === 'iPadOS' || isTouchedMac ? 'ipad' : 'desktop';
};
