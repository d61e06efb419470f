import { makeDataSystem } from '../data/system';
import { createLogger } from '../logging/createLogger';
import { explicitSignOut$, session$ } from '../session/state';
import { forgetSession } from '../session/supabase';
import { deviceStorage } from '../storage/persisted';
import { rememberIncompleteWipe } from './incompleteWipe';
import { withTimeout } from './withTimeout';

const KEY = 'unfinishedSignOut';
const PURGE_TIMEOUT_MS = 12_000;

const logger = createLogger('SignOut');

/** Whose sign-out has begun: the tab may be closed, or the phone put away, long before it has ended. */
export const noteSignOut = (userId: string) => deviceStorage.set(KEY, userId);
export const forgetSignOut = () => deviceStorage.remove(KEY);

const finish = async (userId: string) => {
  try {
    await withTimeout(makeDataSystem(userId).purge(), PURGE_TIMEOUT_MS, 'purge');
  } catch (error) {
    logger.error('An interrupted sign-out could not wipe the data', error);
    await rememberIncompleteWipe();
  }
  await forgetSession({ isExpired: false });
  forgetSignOut();
};

/** Begins the session only when a sign-out that was cut short has been finished: nobody may be let in by it. */
export const startAfterSignOut = (startSession: () => void) => {
  // Another tab may have let the user in again meanwhile: the next start must not wipe what is new.
  session$.onChange(({ value }) => {
    if (value && !explicitSignOut$.peek()) forgetSignOut();
  });
  const userId = deviceStorage.getString(KEY);
  if (!userId) return startSession();
  void finish(userId)
    .catch((error) => logger.error('An interrupted sign-out could not be finished', error))
    .then(startSession);
};
