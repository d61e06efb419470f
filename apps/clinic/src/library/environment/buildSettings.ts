// Expo inlines a setting only where `process.env.NAME` is written in full, so no loop and no lookup here.

/** Hosts end in the region's label ("net" or "sy"), which takes the place of "{region}". */
export const SERVICE_DOMAIN = process.env.EXPO_PUBLIC_SERVICE_DOMAIN || 'quorvelane.{region}.example';
export const DEVELOPMENT_DOMAIN = process.env.EXPO_PUBLIC_DEVELOPMENT_DOMAIN || 'dev.quorvelane.example';
export const ANALYTICS_CLOUD_HOST = process.env.EXPO_PUBLIC_ANALYTICS_CLOUD_HOST || 'https://eu.analytics.example';

/** One server that has all services, as a clinic's own: all that a build for its phones needs. */
const SERVER = process.env.EXPO_PUBLIC_SERVER?.replace(/\/+$/, '');

/** The environment of a device on which none was chosen. */
export const START_ENV = process.env.EXPO_PUBLIC_START_ENV || (SERVER ? 'build-time' : 'production');

/** Endpoints of the "build-time" environment. */
export const endpoints = {
  supabaseUrl: process.env.EXPO_PUBLIC_SUPABASE_URL || SERVER,
  powersyncUrl: process.env.EXPO_PUBLIC_POWERSYNC_URL || SERVER,
  apiUrl: process.env.EXPO_PUBLIC_API_URL || SERVER,
  postHogHost: process.env.EXPO_PUBLIC_POSTHOG_HOST || SERVER,
  appBaseUrl: process.env.EXPO_PUBLIC_APP_BASE_URL || SERVER,
  origin: process.env.EXPO_PUBLIC_ORIGIN || SERVER,
};

// Keys that every copy of the application carries: they name the caller and open nothing. The values given
// here are made up, for a server that does not ask.
export const SUPABASE_ANON_KEY =
  process.env.EXPO_PUBLIC_SUPABASE_ANON_KEY ||
  'eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJpc3MiOiJxdW9ydmVsYW5lIiwicmVmIjoicHJvZC0xIiwicm9sZSI6ImFub24iLCJpYXQiOjE3MDAwMDAwMDAsImV4cCI6MjAwMDAwMDAwMH0.h12nZHML_WK8WTMbhMKwrNM5p-RTFDdkdbSJmll8p20';
export const STAGING_SUPABASE_ANON_KEY =
  process.env.EXPO_PUBLIC_STAGING_SUPABASE_ANON_KEY ||
  'eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJpc3MiOiJxdW9ydmVsYW5lIiwicmVmIjoic3RhZy0xIiwicm9sZSI6ImFub24iLCJpYXQiOjE3MDAwMDAwMDAsImV4cCI6MjAwMDAwMDAwMH0.4LXFzOdZG-9O-6X1Cd5K3G5HPGM-QOBebL_TS7YkRwk';
export const POSTHOG_API_KEY =
  process.env.EXPO_PUBLIC_POSTHOG_API_KEY || 'phc_QuorvelaneMadeUpProjectKey00000000000000000';
export const GOOGLE_WEB_CLIENT_ID =
  process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ||
  '000000000000-quorvelaneweb0000000000000000000.apps.googleusercontent.com';
export const PRODUCTION_GOOGLE_WEB_CLIENT_ID =
  process.env.EXPO_PUBLIC_PRODUCTION_GOOGLE_WEB_CLIENT_ID ||
  '000000000000-quorvelaneprodweb000000000000000.apps.googleusercontent.com';
export const GOOGLE_IOS_CLIENT_ID =
  process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID ||
  '000000000000-quorvelaneios0000000000000000000.apps.googleusercontent.com';
export const STAGING_GOOGLE_IOS_CLIENT_ID =
  process.env.EXPO_PUBLIC_STAGING_GOOGLE_IOS_CLIENT_ID ||
  '000000000000-quorvelanestagingios000000000000.apps.googleusercontent.com';

/** Where iPhones join the application's beta. Without it they are told how to put the page on their home screen. */
export const IOS_TESTFLIGHT_URL = process.env.EXPO_PUBLIC_IOS_TESTFLIGHT_URL || '';

/** The support's contacts. What isn't set isn't offered. A clinic's own server writes its address into the page. */
export const SUPPORT_EMAIL =
  globalThis.document?.querySelector<HTMLMetaElement>('meta[name="quorvelane-support"]')?.content ||
  process.env.EXPO_PUBLIC_SUPPORT_EMAIL ||
  '';
export const SUPPORT_WHATSAPP = process.env.EXPO_PUBLIC_SUPPORT_WHATSAPP || '';

/** The public page that opens a WhatsApp chat in the browser. */
export const WHATSAPP_WEB_HOST = process.env.EXPO_PUBLIC_WHATSAPP_WEB_HOST || 'web.whatsapp.com';

/** Styles of the vector map. Without them, the local server's is shown, which has no streets. */
export const MAP_STYLE_URLS = {
  light: process.env.EXPO_PUBLIC_MAP_STYLE_LIGHT || '',
  dark: process.env.EXPO_PUBLIC_MAP_STYLE_DARK || '',
};

/** Whether the navigation bar leaves out the home page, as it does by default. */
export const IS_HOME_HIDDEN = ['true', '1'].includes(process.env.EXPO_PUBLIC_HIDE_HOME || 'true');
