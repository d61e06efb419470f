/*
 * Answers, with fixed values, what the smaller libraries ask of a phone. A common set of modules
 * is joined by those of one system, chosen by the host's setting: iOS if it says so, otherwise
 * Android. Little here depends on the journey; the link that opened the application comes from the
 * host, and the window's size from the screen. Where a promise is expected, the answer is an async
 * function.
 */
import { WINDOW } from '../screen/makeScreen.ts';
import { constants, type Host, type Members, silent } from './host.ts';

/**
 * Serves both as the smallest bundle id and as the id of the running bundle, so the two compare
 * equal.
 */
const NO_UPDATE = '00000000-0000-0000-0000-000000000000';

/** Modules that the application looks for and does without. */
export const NOT_THERE: ReadonlySet<string> = new Set([
  // They belong to the other system.
  'AccessibilityInfo',
  'AccessibilityManager',
  'IntentAndroid',
  'LinkingManager',
  'ModalManager',
  'NativePowerSyncHelper',
  // They come with tools for development, or with later builds.
  'AppStorageStats',
  'DevicePosture',
  'EXDevLauncher',
  'ExpoFontUtils',
  'ExpoGo',
  'ExpoUpdates',
  'NativeModulesProxy',
  'NativeUnimoduleProxy',
  'StartupMetrics',
]);

/**
 * The link is taken when the modules are made, so getInitialURL gives the same answer however
 * often it is asked.
 */
const ofAndroid = ({ link }: Host): Record<string, Members> => ({
  IntentAndroid: { getInitialURL: async () => link, openURL: async () => true, ...silent('openSettings') },
  DeviceEventManager: silent('invokeDefaultBackPressHandler'),
  AndroidWidget: { getWidgetInfo: async () => [] },
  PermissionsAndroid: {
    // Permissions count as granted from the start, so no journey passes through a refusal here.
    checkPermission: async () => true,
    requestPermission: async () => 'granted',
    // Answers for each name that was asked: for A and B it gives an object in which both are
    // granted.
    requestMultiplePermissions: async (names: string[]) => Object.fromEntries(names.map((name) => [name, 'granted'])),
  },
  OtpVerify: { ...silent('requestHint') },
  RNEdgeToEdge: silent('onColorSchemeChange', 'setNavigationBarHidden', 'setStatusBarHidden'),
});

/**
 * The language and region are fixed here, and reach the application through getConstants as its
 * settings.
 */
const ofIos = ({ link }: Host): Record<string, Members> => ({
  SettingsManager: constants({ settings: { AppleLocale: 'ar_SY', AppleLanguages: ['ar-SY'] } }),
  LinkingManager: { getInitialURL: async () => link, openURL: async () => true },
});

/** Modules that are loaded with the application, but of which no journey uses anything. */
const UNUSED = ['FrameRateLogger', 'ImageLoader', 'KeyboardObserver'];

/** What the other libraries ask of a phone; the larger ones have files of their own. */
export const libraryModules = (host: Host): Record<string, Members> => ({
  ...Object.fromEntries(UNUSED.map((name) => [name, {}])),
  HotUpdater: {
    ...constants({
      MIN_BUNDLE_ID: NO_UPDATE,
      APP_VERSION: '0.1.0',
      CHANNEL: 'standalone-production',
      DEFAULT_CHANNEL: 'standalone-production',
      FINGERPRINT_HASH: 'journeys',
    }),
    getBundleId: () => NO_UPDATE,
    getBaseURL: () => '',
    getCohort: () => '1',
    getManifest: () => ({}),
    getCrashHistory: () => [],
    notifyAppReady: () => ({ status: 'STABLE' }),
  },
  KeyboardController: {
    ...constants({}),
    // Gives the whole window for whichever view is asked about; nothing is measured.
    viewPositionInWindow: async () => ({ x: 0, y: 0, width: WINDOW.width, height: WINDOW.height }),
    ...silent('preload', 'setInputMode', 'setDefaultMode', 'dismiss', 'setFocusTo'),
  },
  NotifeeApiModule: {
    ...constants({}),
    // Stays empty even after displayNotification, which keeps nothing of what it is given.
    getDisplayedNotifications: async () => [],
    // Null stands for a start that no notification caused.
    getInitialNotification: async () => null,
    displayNotification: async () => {},
    cancelNotification: async () => {},
    cancelAllNotificationsWithIds: async () => {},
  },
  RNCSafeAreaContext: constants({
    initialWindowMetrics: { insets: { top: 24, bottom: 24, left: 0, right: 0 }, frame: { x: 0, y: 0, ...WINDOW } },
  }),
  RNCWebViewModule: { isFileUploadSupported: async () => true },
  RNSModule: {},
  SoundManager: silent('playTouchSound'),
  ...(host.system === 'ios' ? ofIos(host) : ofAndroid(host)),
});
