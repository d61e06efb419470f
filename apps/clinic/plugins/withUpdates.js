const { createFingerprintAsync } = require('@expo/fingerprint');
const { AndroidConfig, withAndroidManifest, withInfoPlist } = require('expo/config-plugins');
const { default: withHotUpdater } = require('@hot-updater/react-native/app.plugin.js');

const { addMetaDataItemToMainApplication, getMainApplicationOrThrow } = AndroidConfig.Manifest;

/**
 * Names the native parts: bundles of script code run only with those that they were made for. `android` and `ios` are
 * left out, since they are generated from the rest.
 */
const fingerprintOf = async ({ modRequest: { projectRoot, platform } }) =>
  (await createFingerprintAsync(projectRoot, { platforms: [platform], ignorePaths: ['android/**', 'ios/**'] })).hash;

/**
 * How the installed application gets newer: by bundles of script code, and by whole packages only where it comes from
 * no store. EXPO_PUBLIC_STORE=play makes the build for Google's, which forbids them. Of two plugins, the last writes
 * first: what stands above the updater's own completes it.
 */
module.exports = (config) => {
  const isFromPlay = process.env.EXPO_PUBLIC_STORE === 'play';
  withInfoPlist(config, async (ios) => {
    ios.modResults.HOT_UPDATER_CHANNEL = 'play-production';
    ios.modResults.HOT_UPDATER_FINGERPRINT_HASH = await fingerprintOf(ios);
    return ios;
  });
  withAndroidManifest(config, async (android) => {
    const application = getMainApplicationOrThrow(android.modResults);
    addMetaDataItemToMainApplication(application, 'com.hotupdater.FINGERPRINT_HASH', await fingerprintOf(android));
    return android;
  });
  if (!isFromPlay) AndroidConfig.Permissions.withPermissions(config, ['android.permission.REQUEST_INSTALL_PACKAGES']);
  return withHotUpdater(config, { channel: isFromPlay ? 'play-production' : 'standalone-production' });
};
