const { AndroidConfig, withEntitlementsPlist } = require('expo/config-plugins');

/** Permissions that libraries request for what is never used here. The build merges their manifests into ours. */
const NEEDLESS = [
  // Calendar and contacts are only read.
  'android.permission.WRITE_CALENDAR',
  'android.permission.WRITE_CONTACTS',
  // Notifications to the second, and in spite of "do not disturb".
  'android.permission.SCHEDULE_EXACT_ALARM',
  'android.permission.ACCESS_NOTIFICATION_POLICY',
  // A developer's windows over other applications. Development builds keep it.
  'android.permission.SYSTEM_ALERT_WINDOW',
  // The phone's address in its own network.
  'android.permission.ACCESS_WIFI_STATE',
  // From which advertisement somebody came to the store.
  'com.google.android.finsky.permission.BIND_GET_INSTALL_REFERRER_SERVICE',
  // Messages that a server pushes.
  'com.google.android.c2dm.permission.RECEIVE',
  // A number on the icon, for which each maker of home screens has rights of its own.
  'android.permission.READ_APP_BADGE',
  'com.anddoes.launcher.permission.UPDATE_COUNT',
  'com.htc.launcher.permission.READ_SETTINGS',
  'com.htc.launcher.permission.UPDATE_SHORTCUT',
  'com.huawei.android.launcher.permission.CHANGE_BADGE',
  'com.huawei.android.launcher.permission.READ_SETTINGS',
  'com.huawei.android.launcher.permission.WRITE_SETTINGS',
  'com.majeur.launcher.permission.UPDATE_BADGE',
  'com.oppo.launcher.permission.READ_SETTINGS',
  'com.oppo.launcher.permission.WRITE_SETTINGS',
  'com.sec.android.provider.badge.permission.READ',
  'com.sec.android.provider.badge.permission.WRITE',
  'com.sonyericsson.home.permission.BROADCAST_BADGE',
  'com.sonymobile.home.permission.PROVIDER_INSERT_BADGE',
  'me.everything.badger.permission.BADGE_COUNT_READ',
  'me.everything.badger.permission.BADGE_COUNT_WRITE',
];

/**
 * Removes the permissions that the application doesn't need. Stands above the libraries' plugins in app.json: of two
 * plugins, the last writes first.
 */
module.exports = (config) => {
  withEntitlementsPlist(config, (ios) => {
    // For pushed messages. Whoever signs the application would have to apply for it.
    delete ios.modResults['aps-environment'];
    return ios;
  });
  return AndroidConfig.Permissions.withBlockedPermissions(config, NEEDLESS);
};
