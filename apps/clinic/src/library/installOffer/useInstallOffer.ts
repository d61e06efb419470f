/*
 * Gathers what is known of the device, the browser's install prompt and the installed
 * applications, and derives from it on each render one offer for the general surfaces and one for
 * the banner. The answer about installed applications lives in an observable outside the hook, so
 * all users of the hook share it and are drawn again when it arrives. Pressing an offer is tracked
 * before it is carried out; showing one is tracked once for each pair of kind and surface.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useCallback, useEffect } from 'react';
import { identity } from '#/device/identity';
import { links } from '#/device/links';
import { DOMAIN, env$ } from '../environment/environment';
import { resolveDownloadWebsite } from '../environment/resolveDownloadWebsite';
import { useTracking } from '../tracking/useTracking';
import { hasDeferredInstallPrompt$, showInstallPrompt, wasJustInstalled$ } from './deferredInstallPrompt';
import { detectDeviceFamily, detectStandalone } from './detectDevice';
import { type InstalledRelatedApps, queryInstalledApps } from './installedApps';
import { openIosInstallInstructions } from './iosInstallInstructions';
import {
  type InstallOffer,
  nativeAppUrl,
  resolveAndroidInstallUrl,
  resolveInstallBanner,
  resolveInstallOffer,
  shouldShowPhoneQr,
} from './resolveInstallOffer';

export type InstallOfferSurface = 'rail' | 'menu' | 'onboarding' | 'banner';

const isWeb = identity.platform === 'web';

/**
 * Null until the browser has answered; meanwhile Android gets neither an offer nor a banner.
 */
const installedApps$ = observable<InstalledRelatedApps | null>(null);
let isAsked = false;
/** Asks the browser once for the page, however many places show an offer. */
const askForInstalledApps = async () => {
  if (isAsked || !isWeb) return;
  // Set before the await: a second component that mounts while the browser is still answering must
  // already be turned away above.
  isAsked = true;
  installedApps$.set(await queryInstalledApps());
};

/** The offers that were already tracked as shown, as "kind:surface". */
const shown = new Set<string>();

const currentPath = () => {
  // Without a `location` this gives "/". The fragment is left out: "/patients?tab=1#top" gives
  // "/patients?tab=1".
  const { pathname = '/', search = '' } = globalThis.location ?? {};
  return pathname + search;
};

/** How the application can be installed on this device, and the functions that begin it. */
export const useInstallOffer = () => {
  const { trackEvent } = useTracking();
  const hasPwaPrompt = useValue(hasDeferredInstallPrompt$);
  const wasJustInstalled = useValue(wasJustInstalled$);
  const installedApps = useValue(installedApps$);
  const { website: envWebsite } = useValue(env$);
  useEffect(() => void askForInstalledApps(), []);

  const device = detectDeviceFamily();
  const website = resolveDownloadWebsite({ origin: identity.pageOrigin, envWebsite });
  // A page that was just installed counts as standalone, so its offer goes away although this tab
  // still runs in the browser.
  const inputs = {
    isWeb,
    isStandalone: wasJustInstalled || detectStandalone(),
    device,
    hasPwaPrompt,
    installedApps,
    androidInstallUrl: resolveAndroidInstallUrl({ website, domain: DOMAIN }),
  };
  const offer = resolveInstallOffer(inputs);
  const banner = resolveInstallBanner({ ...inputs, currentPath: currentPath() });

  const carryOut = async (wanted: InstallOffer, surface: InstallOfferSurface) => {
    const { kind } = wanted;
    if (kind === 'none') return;
    trackEvent('app:install_offer_pressed', { kind, surface });
    switch (kind) {
      case 'pwa-prompt':
        // This event follows only when the prompt has an outcome, while the press was tracked
        // before the prompt opened.
        return trackEvent('app:web_install_prompted', { outcome: await showInstallPrompt() });
      case 'ios-instructions':
        return openIosInstallInstructions();
      case 'android-open':
        // The path is read again: it may have changed since the banner was drawn.
        return links.open(nativeAppUrl(currentPath()));
      case 'android-download':
      case 'ios-testflight':
        trackEvent('app:opened_download_page');
        return links.open(wanted.url);
    }
  };

  const trackShown = useCallback(
    (surface: InstallOfferSurface) => {
      const kind = surface === 'banner' ? banner.kind : offer.kind;
      const key = `${kind}:${surface}`;
      if (kind === 'none' || shown.has(key)) return;
      // Keys such as "pwa-prompt:rail" outlive the component: mounting it again tracks nothing,
      // but another kind on the same surface is tracked anew.
      shown.add(key);
      trackEvent('app:install_offer_shown', { kind, surface });
    },
    [banner.kind, offer.kind, trackEvent],
  );

  return {
    offer,
    act: (surface: InstallOfferSurface) => void carryOut(offer, surface),
    banner,
    actBanner: () => void carryOut(banner, 'banner'),
    trackShown,
    isBeta: offer.kind === 'ios-testflight',
    showPhoneQr: shouldShowPhoneQr({ isWeb, device }),
    isDesktop: device === 'desktop',
  };
};
