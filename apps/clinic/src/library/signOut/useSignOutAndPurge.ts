import { useCallback } from 'react';
import { system$ } from '../data/system';
import { useTracking } from '../tracking/useTracking';
import { type SignOutRequest, signOutAndPurge } from './signOutAndPurge';

type Options = Pick<SignOutRequest, 'destination'>;

/** Signs the current user out and wipes their data from this device. */
export const useSignOutAndPurge = ({ destination }: Options = {}) => {
  const { trackEvent } = useTracking();
  return useCallback(() => {
    // Taken first: once signed out, the user has no system any more.
    const system = system$.peek();
    return signOutAndPurge({ purge: async () => system?.purge(), trackEvent, destination });
  }, [trackEvent, destination]);
};
