import { sharedTabTracker } from '../../device/tabs';
import { clearAuthStatusOnExplicitSignOut } from '../authStatus/lastAuthenticatedUser';
import { system$ } from '../data/system';
import { createLogger } from '../logging/createLogger';
import { effectiveUserId$, explicitSignOut$, session$ } from '../session/state';
import { queryClient } from '../signedIn/queryClient';
import { leaveTo } from './leaveTo';
import { withTimeout } from './withTimeout';

const SIGNING_OUT = 'signing-out';
const LEFT = 'left';
const OTHER_TABS_TIMEOUT_MS = 3_000;

const logger = createLogger('SignOut');

/**
 * Tells the other tabs that the user signs out on purpose. Resolves when they have closed the user's database,
 * which could not be wiped before.
 */
export const askOtherTabsToLeave = async () => {
  const tabs = new Set(sharedTabTracker.getOtherTabs());
  if (tabs.size === 0) return;
  let stopListening = () => {};
  const allLeft = new Promise<void>((resolve) => {
    stopListening = sharedTabTracker.registerMessageHandler(({ type }, tab) => {
      if (type === LEFT) tabs.delete(tab);
      if (tabs.size === 0) resolve();
    });
  });
  sharedTabTracker.postMessage({ type: SIGNING_OUT });
  try {
    await withTimeout(allLeft, OTHER_TABS_TIMEOUT_MS, 'other tabs');
  } catch (error) {
    logger.warn(`not every tab has left: ${error}`);
  } finally {
    stopListening();
  }
};

const leave = async () => {
  const system = system$.peek();
  explicitSignOut$.set(true);
  try {
    clearAuthStatusOnExplicitSignOut();
    await system?.close();
  } catch (error) {
    logger.error('The database could not be closed for a sign-out in another tab', error);
  }
  session$.set(null);
  explicitSignOut$.set(false);
  queryClient.clear();
  leaveTo('/auth');
};

/** Leaves together with the tab in which the user signs out. Called once, at start. */
export const leaveWithOtherTabs = () => {
  sharedTabTracker.registerMessageHandler(async ({ type }) => {
    if (type !== SIGNING_OUT) return;
    if (effectiveUserId$.peek()) await leave();
    sharedTabTracker.postMessage({ type: LEFT });
  });
};
