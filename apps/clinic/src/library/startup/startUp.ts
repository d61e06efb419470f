import { enableFreeze } from 'react-native-screens';
import { startBrowserBack } from '../../device/browserBack';
import type { QuickAction } from '../../device/quickActions';
import { installRandomness } from '../../device/randomness';
import { registerServiceWorker } from '../../device/serviceWorker';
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

/** Brings the services of the process into being, in the order in which they need each other. */
export const startUp = ({ shortcuts }: { shortcuts: readonly QuickAction[] }) => {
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
  void initializeBackgroundTasks();
  leaveWithOtherTabs();
  endQuestionsWithSession();
  askWhenServerIsBack();
  startTheme();
  startHotkeys();
  startBrowserBack();
  initQuickActionCapture(shortcuts);
  registerServiceWorker();
};
