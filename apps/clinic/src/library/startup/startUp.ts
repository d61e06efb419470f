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
  /** Draws it anew from time to time, also while the application is closed. */
  task: BackgroundTaskDefinition;
  start: () => void;
};

type Given = { shortcuts: readonly QuickAction[]; keptWidget: KeptWidget | undefined };

/** Brings the services of the process into being, in the order in which they need each other. */
export const startUp = ({ shortcuts, keptWidget }: Given) => {
  registerInstallPromptCapture();
  installRandomness();
  void setupLogtape();
  startAnalytics();
  void prepareIntl();
  startDeviceLocale();
  // Screens that are covered are not drawn again.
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
