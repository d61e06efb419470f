import { observable } from '@legendapp/state';
import { appState } from '#/device/appState';
import { readCalendar } from '#/device/calendar';
import { identity } from '#/device/identity';
import { openOwnStore, persistedDevice$ } from '../storage/persisted';
import * as settings from './buildSettings';
import { deriveWebsite } from './deriveWebsite';

/*
 * Which back end the application talks to. A released one starts in "production"; `npm start` builds one that starts in
 * "build-time", where the local server is all that it needs.
 */

/** The endpoints, keys and switches of one back end. */
export type AppEnvironment = {
  name: string;
  /** Origin of the web application. */
  origin: string;
  website: string;
  supabaseUrl: string;
  supabaseAnonKey: string;
  /** Base address of links that open the application. */
  appBaseUrl: string;
  postHogHost: string;
  apiUrl: string;
  powersyncUrl: string;
  captchaEnabled: boolean;
  turnstileSiteKey?: string;
  postHogApiKey: string;
  isResumableUploadSupported: boolean;
  googleWebClientId: string;
  googleIosClientId: string;
};

type Endpoints = Pick<
  AppEnvironment,
  'supabaseUrl' | 'powersyncUrl' | 'apiUrl' | 'appBaseUrl' | 'origin' | 'postHogHost' | 'website'
>;

export const timeZone = readCalendar().timeZone ?? undefined;

/** Syria has endpoints of its own. */
export const DOMAIN = timeZone === 'Asia/Damascus' ? 'sy' : 'net';

/** The addresses of a hosted back end, whose hosts differ in their first label only. */
export const createEnv = (suffix: string): Endpoints => {
  const appBaseUrl = `https://app${suffix}`;
  return {
    supabaseUrl: `https://supabase${suffix}`,
    powersyncUrl: `https://powersync${suffix}`,
    apiUrl: `https://api${suffix}`,
    appBaseUrl,
    origin: appBaseUrl,
    postHogHost: `https://ph${suffix}`,
    website: deriveWebsite(appBaseUrl),
  };
};

export const serviceDomain = (region: 'net' | 'sy') => settings.SERVICE_DOMAIN.replace('{region}', region);

/** An emulator reaches the machine that it runs on by an address of its own. */
const reachable = (url: string) =>
  identity.isEmulator ? url.replace('localhost', '10.0.2.2').replace('127.0.0.1', '10.0.2.2') : url;

const shipped = createEnv(`.${serviceDomain('net')}`);
/** Without a setting, a web build talks to the server that it was loaded from. */
const endpoint = (name: keyof typeof settings.endpoints) =>
  settings.endpoints[name] || identity.pageOrigin || shipped[name];

/** The local server, which has the pages of the website, too. */
const localServer = settings.endpoints.apiUrl || identity.pageOrigin;

export const initialEnv: AppEnvironment = {
  name: 'build-time',
  origin: endpoint('origin'),
  website: localServer ? `${reachable(localServer)}/website` : shipped.website,
  supabaseUrl: reachable(endpoint('supabaseUrl')),
  supabaseAnonKey: settings.SUPABASE_ANON_KEY,
  appBaseUrl: endpoint('appBaseUrl'),
  postHogHost: reachable(endpoint('postHogHost')),
  apiUrl: reachable(endpoint('apiUrl')),
  powersyncUrl: reachable(endpoint('powersyncUrl')),
  captchaEnabled: false,
  postHogApiKey: settings.POSTHOG_API_KEY,
  isResumableUploadSupported: true,
  googleWebClientId: settings.GOOGLE_WEB_CLIENT_ID,
  googleIosClientId: settings.GOOGLE_IOS_CLIENT_ID,
};

export const productionEnv: AppEnvironment = {
  ...initialEnv,
  ...createEnv(`.${serviceDomain(DOMAIN)}`),
  name: 'production',
  googleWebClientId: settings.PRODUCTION_GOOGLE_WEB_CLIENT_ID,
};

export const availableEnvs: Readonly<Record<string, AppEnvironment>> = {
  'build-time': initialEnv,
  dev: {
    ...initialEnv,
    name: 'dev',
    postHogHost: settings.ANALYTICS_CLOUD_HOST,
    googleIosClientId: initialEnv.googleIosClientId || settings.STAGING_GOOGLE_IOS_CLIENT_ID,
  },
  staging: {
    ...initialEnv,
    ...createEnv(`-staging.${serviceDomain(DOMAIN)}`),
    name: 'staging',
    supabaseAnonKey: settings.STAGING_SUPABASE_ANON_KEY,
    googleIosClientId: settings.STAGING_GOOGLE_IOS_CLIENT_ID,
  },
  production: productionEnv,
  'android-dev-proxy': {
    ...initialEnv,
    ...createEnv(`.${settings.DEVELOPMENT_DOMAIN}`),
    name: 'android-dev-proxy',
    postHogHost: settings.ANALYTICS_CLOUD_HOST,
  },
};

export const envKey$ = persistedDevice$<string>('envKey', settings.START_ENV, openOwnStore);

/** The active environment. Read it at the moment of use. */
export const env$ = observable(() => availableEnvs[envKey$.get()] ?? initialEnv);

/** Loads all modules anew, as at a cold start. */
export const reload = () => appState.restart();

export const setEnvKey = async (name: string) => {
  if (name === envKey$.peek()) return;
  envKey$.set(name);
  await reload();
};
