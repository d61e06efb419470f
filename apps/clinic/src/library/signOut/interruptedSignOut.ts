import { inTurnOfTabs, sharedTabTracker } from '#/device/tabs';
import { makeDataSystem } from '../data/system';
import { createLogger } from '../logging/createLogger';
import { explicitSignOut$, session$ } from '../session/state';
import { forgetSession } from '../session/supabase';
import { deviceStorage } from '../storage/persisted';
import { forgetStoredSession } from '../support/session/storedSession';
import { rememberIncompleteWipe } from './incompleteWipe';
import { withTimeout } from './withTimeout';

export const LEFT = 'left';

const KEY = 'unfinishedSignOut';
/** How long a sign-out waits for the wipe of the user's data. */
export const PURGE_TIMEOUT_MS = 12_000;

const logger = createLogger('SignOut');

/** Stores that this user's sign-out has begun: the tab or application may be closed long before it has ended. */
export const noteSignOut = (userId: string) => deviceStorage.set(KEY, userId);
export const forgetSignOut = () => deviceStorage.remove(KEY);

/** Tells the tab in which the user signs out that this one has closed their database. */
export const sayThatThisTabLeft = () => sharedTabTracker.postMessage({ type: LEFT });

export const inTurnOfSignOuts = (work: () => Promise<void>) => inTurnOfTabs('sign-out', work);

const finish = async (userId: string) => {
  await forgetSession({ isExpired: false });
  await forgetStoredSession(userId);
  try {
    await withTimeout(makeDataSystem(userId).purge(), PURGE_TIMEOUT_MS, 'purge');
  } catch (error) {
    logger.error('An interrupted sign-out could not wipe the data', error);
    await rememberIncompleteWipe();
  }
  forgetSignOut();
};

/** Waits for the sign-out that runs in another tab. One that was cut short is finished here. */
export const waitForSignOut = () =>
  inTurnOfSignOuts(async () => {
    const userId = deviceStorage.getString(KEY);
    if (userId) await finish(userId);
  }).catch((error) => logger.error('An interrupted sign-out could not be finished', error));

/** Starts the session once no sign-out is unfinished: until then, the stored session must let nobody in. */
export const startAfterSignOut = (startSession: () => void) => {
  // Another tab may have let the user in again meanwhile: the next start must not wipe what is new.
  session$.onChange(({ value }) => {
    if (value && !explicitSignOut$.peek()) forgetSignOut();
  });
  if (!deviceStorage.getString(KEY)) return startSession();
  explicitSignOut$.set(true);
  sayThatThisTabLeft();
  void waitForSignOut().then(() => {
    explicitSignOut$.set(false);
    startSession();
  });
};
