import { useCallback } from 'react';
import { makeDataSystem, system$ } from '../data/system';
import { usersWithNothingToSend } from '../data/usersOnDevice';
import { useTracking } from '../tracking/useTracking';
import { type SignOutRequest, signOutAndPurge } from './signOutAndPurge';

type Options = Pick<SignOutRequest, 'destination'>;

/** Signs the current user out and wipes their data from this device. */
export const useSignOutAndPurge = ({ destination }: Options = {}) => {
  const { trackEvent } = useTracking();
  return useCallback(() => {
    // Taken first: once signed out, the user has no system any more.
    const system = system$.peek();
    const purge = async () => {
      await system?.purge();
      // Who worked here before and only let the session run out would else leave the clinic behind.
      await Promise.all(usersWithNothingToSend().map((userId) => makeDataSystem(userId).purge()));
    };
    return signOutAndPurge({ purge, trackEvent, destination });
  }, [trackEvent, destination]);
};
