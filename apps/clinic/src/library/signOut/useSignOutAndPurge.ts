import { useCallback } from 'react';
import { useSystem } from '../data/liveQueries';
import { makeDataSystem, system$ } from '../data/system';
import { usersWithNothingToSend } from '../data/usersOnDevice';
import { forgetStoredSession } from '../support/session/storedSession';
import { useTracking } from '../tracking/useTracking';
import { type SignOutRequest, signOutAndPurge } from './signOutAndPurge';

const hasUnsentFiles = async (userId: string) => {
  const { countUnsentFiles } = await import('../files/countUnsentFiles');
  return (await countUnsentFiles(userId)) > 0;
};

const purgeIfSent = async (userId: string) => {
  // Files that can't be counted may be unsent.
  if (await hasUnsentFiles(userId).catch(() => true)) return;
  await makeDataSystem(userId).purge();
  await forgetStoredSession(userId);
};

type Options = Pick<SignOutRequest, 'destination'>;

/** Signs out the user whose screen this is and wipes their data from this device. */
export const useSignOutAndPurge = ({ destination }: Options = {}) => {
  const { trackEvent } = useTracking();
  const system = useSystem();
  return useCallback(async () => {
    // Another user has signed in since, and must not be signed out.
    if (system$.peek() !== system) return;
    const purge = async () => {
      await system.purge();
      // Users whose session only expired are still on this device: their data is removed, too, if all of it was
      // uploaded.
      await Promise.all(usersWithNothingToSend().map(purgeIfSent));
    };
    await signOutAndPurge({ purge, trackEvent, destination });
  }, [system, trackEvent, destination]);
};
