/*
 * Builds the table of native modules that React Native looks up by name. Many entries answer with
 * fixed values, while exceptions go to `host.report`, microtasks and idle callbacks run through
 * `host.guard`, and measuring is left to `screen.fabric`. What both systems share comes first; the
 * modules of the system in `host.system` are spread in last, so they would win if a name stood in
 * both. Where React Native passes a callback, the answer goes there, otherwise it is the return
 * value.
 */
import { type Screen, WINDOW } from '../screen/makeScreen.ts';
import { absent, constants, type Host, type Members, silent } from './host.ts';

/* What React Native itself asks of a phone. */

const SCALE = 3;

/**
 * Android is told physical pixels: the 390 by 844 points of the window become 1170 by 2532 at a
 * scale of 3, and the density 480. `ofIos` gives points instead, with the scale beside them.
 */
const dimensions = {
  width: WINDOW.width * SCALE,
  height: WINDOW.height * SCALE,
  scale: SCALE,
  fontScale: 1,
  densityDpi: 160 * SCALE,
};

/**
 * React Native compares this with the version of its own JavaScript, so it has to move along when
 * the library is upgraded.
 */
const VERSION = { major: 0, minor: 85, patch: 3, prerelease: null };

/**
 * Makes a method for each name that calls its first argument with false before it returns; a
 * further callback, such as one for errors, is ignored.
 */
const never = (...names: string[]): Members =>
  Object.fromEntries(names.map((name) => [name, (answer: (is: boolean) => void) => answer(false)]));

/**
 * `answers` is taken out once but read at each alert. This relies on its being changed in place,
 * as `answer` in `makePerson` does with `Object.assign`; a new object put in `host.answers` would
 * go unseen here.
 */
const ofAndroid = ({ answers }: Host): Record<string, Members> => ({
  PlatformConstants: {
    ...absent('forceTouchAvailable'),
    ...constants({
      isTesting: false,
      reactNativeVersion: VERSION,
      Version: 35,
      Release: '15',
      Serial: '',
      Fingerprint: '',
      Model: 'Pixel',
      ServerHost: '',
      uiMode: 'normal',
      Brand: 'google',
      Manufacturer: 'Google',
    }),
  },
  DeviceInfo: constants({
    Dimensions: { windowPhysicalPixels: dimensions, screenPhysicalPixels: dimensions },
    isEdgeToEdge: true,
  }),
  StatusBarManager: {
    ...constants({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
    ...silent('setColor', 'setTranslucent', 'setStyle', 'setHidden'),
  },
  AccessibilityInfo: {
    ...never(
      'isReduceMotionEnabled',
      'isTouchExplorationEnabled',
      'isAccessibilityServiceEnabled',
      'isInvertColorsEnabled',
      'isHighTextContrastEnabled',
      'isGrayscaleEnabled',
    ),
    getRecommendedTimeoutMillis: (wanted: number, answer: (ms: number) => void) => answer(wanted),
    ...silent('setAccessibilityFocus', 'announceForAccessibility'),
  },
  DialogManagerAndroid: {
    ...constants({
      buttonClicked: 'buttonClicked',
      dismissed: 'dismissed',
      buttonPositive: -1,
      buttonNegative: -2,
      buttonNeutral: -3,
    }),
    showAlert: (
      dialog: { buttonNegative?: string; buttonNeutral?: string },
      _failed: unknown,
      answer: (action: string, button: number) => void,
    ) => {
      // The button is chosen by its text when the dialog opens, and told 100 ms later. The text of
      // `buttonNegative` gives -2 and that of `buttonNeutral` -3; any other text, even one that
      // the dialog doesn't show, counts as the positive button, -1.
      const pressed = dialog.buttonNegative === answers.button ? -2 : dialog.buttonNeutral === answers.button ? -3 : -1;
      setTimeout(() => answer('buttonClicked', pressed), 100);
    },
  },
});

const ofIos = (): Record<string, Members> => ({
  AccessibilityManager: {
    ...never('getCurrentVoiceOverState', 'getCurrentReduceMotionState'),
    ...silent('setAccessibilityContentSizeMultipliers', 'announceForAccessibility'),
  },
  StatusBarManager: {
    getHeight: (answer: (size: object) => void) => answer({ height: 44 }),
    ...silent('setStyle', 'setHidden', 'setNetworkActivityIndicatorVisible'),
  },
  PlatformConstants: {
    forceTouchAvailable: false,
    ...constants({
      forceTouchAvailable: false,
      osVersion: '18.0',
      systemName: 'iOS',
      interfaceIdiom: 'phone',
      isTesting: false,
      isMacCatalyst: false,
      reactNativeVersion: VERSION,
    }),
  },
  DeviceInfo: constants({
    Dimensions: {
      window: { ...WINDOW, scale: SCALE, fontScale: 1 },
      screen: { ...WINDOW, scale: SCALE, fontScale: 1 },
    },
    isIPhoneX_deprecated: true,
  }),
});

export const reactNativeModules = (host: Host, screen: Screen): Record<string, Members> => ({
  SourceCode: constants({ scriptURL: 'assets://index.bundle' }),
  AppState: {
    ...constants({ initialAppState: 'active' }),
    getCurrentAppState: (answer: (state: object) => void) => answer({ app_state: 'active' }),
  },
  I18nManager: {
    ...constants({ isRTL: true, doLeftAndRightSwapInRTL: true, localeIdentifier: 'ar_SY' }),
    ...silent('allowRTL', 'forceRTL', 'swapLeftAndRightInRTL'),
  },
  Appearance: { getColorScheme: () => 'light', ...silent('setColorScheme') },
  ExceptionsManager: {
    reportException: ({ message, stack, isFatal }: ReportedException) =>
      host.report(`${isFatal ? 'It ended: ' : ''}${message}\n${stack.map(placeOf).join('\n')}`),
  },
  NativePerformanceCxx: {
    timeOrigin: () => performance.timeOrigin,
    now: () => performance.now(),
    getEntriesByType: () => [],
    getMarkTime: () => null,
    ...silent('reportMark', 'reportMeasure', 'clearMarks', 'clearMeasures'),
  },
  NativeMicrotasksCxx: { queueMicrotask: (run: () => void) => queueMicrotask(host.guard(run)) },
  NativeIdleCallbacksCxx: {
    // Node's `setTimeout` returns an object, and `Number` gets the id from it that
    // `cancelIdleCallback` can hand to `clearTimeout`. The remaining time is 10 whenever it is
    // asked for, so work that goes on while time is left stops only when it is done.
    requestIdleCallback: (run: (deadline: object) => void) =>
      Number(
        setTimeout(
          host.guard(() => run({ didTimeout: false, timeRemaining: () => 10 })),
          5,
        ),
      ),
    cancelIdleCallback: (id: number) => clearTimeout(id),
  },
  [host.system === 'ios' ? 'NativeAnimatedTurboModule' : 'NativeAnimatedModule']: silent(
    'addAnimatedEventToView',
    'connectAnimatedNodeToView',
    'connectAnimatedNodes',
    'createAnimatedNode',
    'disconnectAnimatedNodeFromView',
    'disconnectAnimatedNodes',
    'dropAnimatedNode',
    'finishOperationBatch',
    'getValue',
    'removeAnimatedEventFromView',
    'restoreDefaultValues',
    'queueAndExecuteBatchedOperations',
    'setAnimatedNodeValue',
    'startAnimatingNode',
    'startListeningToAnimatedNodeValue',
    'startOperationBatch',
    'stopAnimation',
    'stopListeningToAnimatedNodeValue',
  ),
  NativeDOMCxx: {
    linkRootNode: () => null,
    getBoundingClientRect: screen.fabric.getBoundingClientRect,
    measure: screen.fabric.measure,
    measureInWindow: screen.fabric.measureInWindow,
    measureLayout: screen.fabric.measureLayout,
    ...silent('setNativeProps'),
  },
  FileReaderModule: {},
  BlobModule: {
    ...constants({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: null }),
    ...silent('addNetworkingHandler', 'createFromParts', 'release'),
  },
  ...(host.system === 'ios' ? ofIos() : ofAndroid(host)),
});

type Place = { methodName: string; lineNumber: number | null; column: number | null };
type ReportedException = { message: string; stack: Place[]; isFatal: boolean };
const placeOf = ({ methodName, lineNumber, column }: Place) => `   at ${methodName} ${lineNumber}:${column}`;
