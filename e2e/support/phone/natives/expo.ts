/*
 * Answers the application's calls to Expo's native modules. Each entry is a factory, so a module
 * is put together only when its factory is called. What differs between phones, such as the
 * system, the time zone, the network or the opening link, is taken from `host`; nearly all else is
 * constant, so that journeys see the same device each time. Random values and digests are real and
 * come from Node, and the larger modules are made in files of their own.
 */
import { createHash, randomFillSync, randomUUID } from 'node:crypto';
import type { ShareClass } from './expoCore.ts';
import { fetchModule } from './fetching.ts';
import { fileSystemModule } from './files.ts';
import { absent, type Host, type Members, silent } from './host.ts';
import { systemModules } from './system.ts';

/**
 * The same on both systems and whatever the settings say; only the time zone, given with the
 * calendar, follows the host.
 */
const LANGUAGE = {
  languageTag: 'ar-SY',
  languageCode: 'ar',
  languageScriptCode: null,
  regionCode: 'SY',
  languageRegionCode: 'SY',
  textDirection: 'rtl',
  decimalSeparator: '٫',
  digitGroupingSeparator: '٬',
  currencyCode: 'SYP',
  measurementSystem: 'metric',
  temperatureUnit: 'celsius',
};

/**
 * Reaches the application as JSON text, through `ExponentConstants`.
 */
const MANIFEST = { name: 'Quorvelane', slug: 'quorvelane', scheme: 'quorvelane', sdkVersion: '56.0.0' };

const device = ({ system }: Host) =>
  system === 'ios'
    ? { brand: 'Apple', manufacturer: 'Apple', modelName: 'iPhone 15', osName: 'iOS', osVersion: '18.0' }
    : { brand: 'google', manufacturer: 'Google', modelName: 'Pixel 8', osName: 'Android', osVersion: '15' };

/** Modules that are loaded with the application, but of which no journey uses anything. */
const UNUSED = [
  'ExpoNotificationsEmitter',
  'ExpoNotificationsHandlerModule',
  'ExpoPushTokenManager',
  'ExpoContactAccessButton',
];

/**
 * `Buffer.from` with an offset shares the memory, so the caller's own array is filled, and only
 * within its window: a view of 4 bytes at offset 8 changes bytes 8 to 11.
 */
const fill = (bytes: Uint8Array) => void randomFillSync(Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength));

/**
 * These names need to exist as classes when the application loads; the classes are empty, so no
 * encryption can be done with them.
 */
const AES = ['EncryptionKey', 'SealedData'];
/**
 * The class expression is evaluated for each name, so no two names share a class.
 */
const classes = (names: string[], shareClass: ShareClass) =>
  Object.fromEntries(names.map((name) => [name, shareClass(class {})]));

/** Expo's native modules, as far as the application asks them in a journey. */
export const expoModules = (host: Host, shareClass: ShareClass): Record<string, () => Members> => ({
  ...Object.fromEntries(UNUSED.map((name) => [name, () => ({})])),
  ...systemModules(host, shareClass),
  FileSystem: () => fileSystemModule(host, shareClass),
  ExpoFetchModule: () => fetchModule(host, shareClass),
  ExpoLocalization: () => ({
    getLocales: () => [LANGUAGE],
    // The zone is the one in which the engine also writes its dates, so both agree.
    getCalendars: () => [{ calendar: 'gregory', timeZone: host.timeZone, uses24hourClock: false, firstWeekday: 7 }],
  }),
  ExponentConstants: () => ({
    name: 'ExponentConstants',
    appOwnership: null,
    manifest: JSON.stringify(MANIFEST),
    executionEnvironment: 'bare',
    statusBarHeight: 24,
  }),
  ExpoApplication: () => ({
    nativeApplicationVersion: '0.1.0',
    nativeBuildVersion: '1',
    applicationName: 'Quorvelane',
    applicationId: 'app.quorvelane.clinic',
  }),
  ExpoDevice: () => ({
    ...device(host),
    isDevice: true,
    deviceType: 1,
    deviceYearClass: 2022,
    totalMemory: 8e9,
    ...absent(
      'deviceName',
      'designName',
      'modelId',
      'osBuildFingerprint',
      'osBuildId',
      'osInternalBuildId',
      'platformApiLevel',
      'productName',
    ),
    supportedCpuArchitectures: ['arm64-v8a'],
    // Says yes to every feature, whichever is asked for.
    hasPlatformFeatureAsync: async () => true,
  }),
  ExpoCrypto: () => ({
    // The arrow drops the caller's arguments, since Node's function would take the first one for
    // its options.
    randomUUID: () => randomUUID(),
    getRandomValues: fill,
    // A length of 0 gives an empty array; a negative one throws.
    getRandomBytes: (length: number) => randomFillSync(new Uint8Array(length)),
    // Turns `SHA-256` into Node's `sha256`; a name that Node doesn't know throws. The result is
    // written into `output`, which must have room for the whole digest, 32 bytes for SHA-256, or
    // `set` throws.
    digest: (algorithm: string, output: Uint8Array, data: Uint8Array) =>
      output.set(createHash(algorithm.replace('-', '').toLowerCase()).update(Buffer.from(data)).digest()),
  }),
  ExpoCryptoAES: () => classes(AES, shareClass),
  ExpoNetwork: () => ({
    // Reads the host at each call, so the answer is that of the moment.
    getNetworkStateAsync: async () => ({
      type: host.hasNetwork ? 'WIFI' : 'NONE',
      isConnected: host.hasNetwork,
      isInternetReachable: host.hasNetwork,
    }),
  }),
  ExpoGlassEffect: () => ({ isLiquidGlassAvailable: false, isGlassEffectAPIAvailable: false }),
  // No font counts as loaded beforehand, and loading one succeeds at once without reading it.
  ExpoFontLoader: () => ({ getLoadedFonts: () => [], loadAsync: async () => {} }),
  // Hands back the address it was given: nothing is downloaded or stored.
  ExpoAsset: () => ({ downloadAsync: async (uri: string) => uri }),
  // Read when asked, not when the module is made.
  ExpoLinking: () => ({ getLinkingURL: () => host.link }),
  ExpoTaskManager: () => ({
    EVENT_NAME: 'TaskManager.executeTask',
    isAvailableAsync: async () => true,
    // Keeps no record: a task registered through `ExpoBackgroundTask` still doesn't show up here.
    getRegisteredTasksAsync: async () => [],
    isTaskRegisteredAsync: async () => false,
  }),
  ExpoBackgroundTask: () => ({ getStatusAsync: async () => 2, registerTaskAsync: async () => {} }),
  ExpoScreenOrientation: () => ({ lockAsync: async () => {}, supportsOrientationLockAsync: async () => true }),
  ExpoSharing: () => ({
    // No journey begins with content shared from another application, so both lists are empty.
    getSharedPayloads: () => [],
    getResolvedSharedPayloadsAsync: async () => [],
    ...silent('clearSharedPayloads'),
  }),
  ExpoQuickActions: () => ({
    initial: undefined,
    maxCount: 4,
    // Accepts the items and forgets them.
    setItems: async () => {},
    isSupported: async () => true,
  }),
  // `null` means that no registration has been stored.
  NotificationsServerRegistrationModule: () => ({ getRegistrationInfoAsync: async () => null }),
  ExpoNotificationChannelManager: () => silent('setNotificationChannelAsync'),
  ExpoSplashScreen: () => silent('internalPreventAutoHideAsync', 'internalMaybeHideAsync', 'hide'),
  ExpoClipboard: () => ({ isPasteButtonAvailable: false, ...silent('setStringAsync') }),
  // Tells the application that passkeys can't be used, so no other function is offered here.
  ReactNativePasskeys: () => ({ isSupported: () => false }),
});
