import { sharedTabTracker } from '#/device/tabs';
import { clearAuthStatusOnExplicitSignOut } from '../authStatus/lastAuthenticatedUser';
import { system$ } from '../data/system';
import { createLogger } from '../logging/createLogger';
import { handleAuthEvent } from '../session/handleAuthEvent';
import { explicitSignOut$, session$ } from '../session/state';
import { readSessionOnDevice } from '../session/supabase';
import { queryClient } from '../signedIn/queryClient';
import { LEFT, sayThatThisTabLeft, waitForSignOut } from './interruptedSignOut';
import { leaveTo } from './leaveTo';
import { withTimeout } from './withTimeout';

const SIGNING_OUT = 'signing-out';
const OTHER_TABS_TIMEOUT_MS = 3_000;

const logger = createLogger('SignOut');

/**
 * Tells the other tabs that the user signs out on purpose. Resolves when they have closed the user's database, which
 * can't be wiped before, or when they take too long. The result is a function that says whether all have left by now.
 */
export const askOtherTabsToLeave = async () => {
  const left = new Set<string>();
  const haveAllLeft = () => [...sharedTabTracker.getOtherTabs()].every((tab) => left.has(tab));
  const allLeft = new Promise<void>((resolve) => {
    sharedTabTracker.registerMessageHandler(({ type }, tab) => {
      if (type === LEFT) left.add(tab);
      if (haveAllLeft()) resolve();
    });
  });
  // Sent even if no other tab is known: one may just be opening.
  sharedTabTracker.postMessage({ type: SIGNING_OUT });
  if (!haveAllLeft()) {
    await withTimeout(allLeft, OTHER_TABS_TIMEOUT_MS, 'other tabs').catch((error) =>
      logger.warn(`not every tab has left: ${error}`),
    );
  }
  return haveAllLeft;
};

const leave = async () => {
  const system = system$.peek();
  const isLeavingAnyway = explicitSignOut$.peek();
  explicitSignOut$.set(true);
  clearAuthStatusOnExplicitSignOut();
  session$.set(null);
  try {
    await system?.close();
  } catch (error) {
    logger.error('The database could not be closed for a sign-out in another tab', error);
  }
  sayThatThisTabLeft();
  if (isLeavingAnyway) return;
  await waitForSignOut();
  queryClient.clear();
  explicitSignOut$.set(false);
  // A tab that slept hears of the sign-out late, when the next person may have signed in.
  const session = await readSessionOnDevice();
  if (session) handleAuthEvent('INITIAL_SESSION', session);
  leaveTo('/auth');
};

/** Leaves together with the tab in which the user signs out. Called once, at start. */
export const leaveWithOtherTabs = () => {
  sharedTabTracker.registerMessageHandler(({ type }) => {
    if (type === SIGNING_OUT) void leave();
  });
};
