import app from '../../../app.json';

/** manifest.json names it, too: browsers look only for the applications that they find there. */
export const ANDROID_PACKAGE_ID = app.expo.android.package;
export const PLAY_STORE_URL = `https://play.google.com/store/apps/details?id=${ANDROID_PACKAGE_ID}`;

/** Until the store lists the application, the website's download section leads to it. */
export const PLAY_LISTING_PUBLISHED = false;
