import { enableFreeze } from 'react-native-screens';
import type { BackgroundTaskDefinition } from '#/device/backgroundTasks';
import { startBrowserBack } from '#/device/browserBack';
import type { QuickAction } from '#/device/quickActions';
import { installRandomness } from '#/device/randomness';
import { startAnalytics } from '../analytics/startAnalytics';
import { startAuthStatusDetector } from '../authStatus/authStatusDetector';
import { initializeBackgroundTasks } from '../data/background/initializeBackgroundTasks';
import { startSyncWatchdog } from '../data/syncWatchdog';
import { startDataSystem } from '../data/system';
import { startHotkeys } from '../hotkeys/hotkeyManager';
import { registerInstallPromptCapture } from '../installOffer/deferredInstallPrompt';
import { startDeviceLocale } from '../locale/deviceLocale';
import { prepareIntl } from '../locale/intlReady';
import { setupLogtape } from '../logging/setupLogtape';
import { startSessionChain } from '../session/sessionChain';
import { askWhenServerIsBack } from '../signedIn/askWhenServerIsBack';
import { endQuestionsWithSession } from '../signedIn/endQuestionsWithSession';
import { startAfterSignOut } from '../signOut/interruptedSignOut';
import { leaveWithOtherTabs } from '../signOut/otherTabs';
import { startTheme } from '../theme/themeMode';
import { initQuickActionCapture } from './quickActions';

/** A widget on the phone's home screen. */
export type KeptWidget = {
  /** Updates the widget from time to time, also while the application is closed. */
  task: BackgroundTaskDefinition;
  start: () => void;
};

type Options = { shortcuts: readonly QuickAction[]; keptWidget: KeptWidget | undefined };

/** Starts the services that live as long as the process, in the order in which they need each other. */
export const startUp = ({ shortcuts, keptWidget }: Options) => {
  registerInstallPromptCapture();
  installRandomness();
  void setupLogtape();
  startAnalytics();
  void prepareIntl();
  startDeviceLocale();
  // Screens that are covered by others don't render.
  enableFreeze();
  startAfterSignOut(startSessionChain);
  startDataSystem();
  startAuthStatusDetector();
  startSyncWatchdog();
  void initializeBackgroundTasks(keptWidget ? [keptWidget.task] : []);
  keptWidget?.start();
  leaveWithOtherTabs();
  endQuestionsWithSession();
  askWhenServerIsBack();
  startTheme();
  startHotkeys();
  startBrowserBack();
  initQuickActionCapture(shortcuts);
};
