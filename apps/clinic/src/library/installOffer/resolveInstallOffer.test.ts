/*
 * Checks the choice of an install offer as a plain function of its inputs. The rows vary a few
 * fields of one base device and name the kind expected from both resolvers, for the offer and for
 * the banner. Separate cases look at the addresses that some kinds carry, and at how the address
 * for Android follows from website, domain and store listing.
 */
import { expect, it } from 'vitest';
import { type InstalledRelatedApps, UNKNOWN_INSTALLED_APPS } from './installedApps';
import {
  type InstallOfferInputs,
  nativeAppUrl,
  resolveAndroidInstallUrl,
  resolveInstallBanner,
  resolveInstallOffer,
} from './resolveInstallOffer';
import { PLAY_STORE_URL } from './stores';

/**
 * Here the browser has answered and found neither form. Null would mean that it has yet to answer,
 * and Android gets no offer until then.
 */
const NOTHING_INSTALLED: InstalledRelatedApps = { native: 'not-detected', web: 'not-detected' };
const WEB_INSTALLED: InstalledRelatedApps = { native: 'not-detected', web: 'installed' };
const NATIVE_INSTALLED: InstalledRelatedApps = { native: 'installed', web: 'not-detected' };

const WEBSITE = 'https://clinic.example/#download';
/**
 * The other devices are spread from this one. `testFlightUrl` is given, so that the default from
 * the build settings has no part in the results.
 */
const computer: InstallOfferInputs = {
  isWeb: true,
  isStandalone: false,
  device: 'desktop',
  hasPwaPrompt: false,
  installedApps: NOTHING_INSTALLED,
  androidInstallUrl: WEBSITE,
  testFlightUrl: 'https://testflight.example/join',
};
const android = { ...computer, device: 'android' } as const;
const iphone = { ...computer, device: 'iphone' } as const;
const ipad = { ...computer, device: 'ipad' } as const;

// The last two columns part on Android. An installed page ends the offer, but the banner goes on
// recommending the native application; once that is installed, the banner turns to "android-open",
// which needs no website. On iPhones and iPads both columns agree, and a computer gets no banner
// at all.
it.each<[string, InstallOfferInputs, offer: string, banner: string]>([
  ['a computer whose browser would ask', { ...computer, hasPwaPrompt: true }, 'pwa-prompt', 'none'],
  ['a computer whose browser would not', computer, 'none', 'none'],
  ['an installed page on a computer', { ...computer, hasPwaPrompt: true, isStandalone: true }, 'none', 'none'],
  ['an Android phone', android, 'android-download', 'android-download'],
  [
    'an Android browser that cannot tell',
    { ...android, installedApps: UNKNOWN_INSTALLED_APPS },
    'android-download',
    'android-download',
  ],
  ['an Android browser that has yet to answer', { ...android, installedApps: null }, 'none', 'none'],
  ['Android with the native application', { ...android, installedApps: NATIVE_INSTALLED }, 'none', 'android-open'],
  ['Android with the installed page', { ...android, installedApps: WEB_INSTALLED }, 'none', 'android-download'],
  ['the installed page on Android', { ...android, isStandalone: true }, 'none', 'android-download'],
  ['Android without a website', { ...android, androidInstallUrl: null }, 'none', 'none'],
  [
    'Android without a website, with the native application',
    { ...android, androidInstallUrl: null, installedApps: NATIVE_INSTALLED },
    'none',
    'android-open',
  ],
  ['an iPhone', iphone, 'ios-testflight', 'ios-testflight'],
  ['an iPhone where there is no beta', { ...iphone, testFlightUrl: '' }, 'ios-instructions', 'ios-instructions'],
  ['an iPad', ipad, 'ios-instructions', 'ios-instructions'],
  ['the home screen of an iPad', { ...ipad, isStandalone: true }, 'none', 'none'],
  ['the native application on Android', { ...android, isWeb: false }, 'none', 'none'],
  ['the native application on an iPad', { ...ipad, isWeb: false }, 'none', 'none'],
])('chooses what to offer to %s', (_, inputs, offer, banner) => {
  expect(resolveInstallOffer(inputs).kind).toBe(offer);
  expect(resolveInstallBanner(inputs).kind).toBe(banner);
});

it('leads to where the application is', () => {
  expect(resolveInstallOffer(android)).toHaveProperty('url', WEBSITE);
  expect(resolveInstallOffer(iphone)).toHaveProperty('url', iphone.testFlightUrl);
  const currentPath = '/appointments?new=appointment';
  expect(resolveInstallBanner({ ...android, installedApps: NATIVE_INSTALLED, currentPath })).toHaveProperty(
    'url',
    'quorvelane:///appointments?new=appointment',
  );
  // A path without a leading slash gets one, so "patients" and "/patients" lead to the same
  // address with three slashes.
  expect(nativeAppUrl('patients')).toBe('quorvelane:///patients');
});

// The store's address needs both a published listing and the domain "net". Otherwise the website's
// own address is taken with its fragment replaced, so "#top" becomes "#download"; a missing
// website or a text that is no address gives null.
it.each([
  ['https://clinic.example/', 'net', false, WEBSITE],
  ['http://localhost:4111/website#top', 'net', false, 'http://localhost:4111/website#download'],
  ['https://clinic.example/', 'net', true, PLAY_STORE_URL],
  ['https://clinic.example/', 'sy', true, WEBSITE],
  ['not an address', 'net', false, null],
  [null, 'sy', true, null],
])('finds the application for Android from %s in "%s" (in the store: %s)', (website, domain, isPublished, url) => {
  expect(resolveAndroidInstallUrl({ website, domain, playListingPublished: isPublished })).toBe(url);
});
