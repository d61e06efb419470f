import { useCallback } from 'react';
import { useSystem } from '../data/liveQueries';
import { makeDataSystem, system$ } from '../data/system';
import { completeServer$, hasNothingToSend, usersKnownToServer } from '../data/usersOnDevice';
import { effectiveUserId$, sessionExpired$ } from '../session/state';
import { forgetStoredSession } from '../support/session/storedSession';
import { useTracking } from '../tracking/useTracking';
import { type SignOutRequest, signOutAndPurge } from './signOutAndPurge';

const purgeIfSent = async (userId: string) => {
  const system = makeDataSystem(userId);
  const hasMoreThanServer = async () => {
    const [{ findFilesOnlyHere, findMissingOnServer }, { createBuildRefusedChangesQuery }] = await Promise.all([
      import('../files/findFilesOnlyHere'),
      import('../data/upload/refusedChanges'),
    ]);
    // Counts the unsent changes, of which a browser may have lost the stored number in a power cut.
    await system.open();
    if (!hasNothingToSend(userId)) return true;
    // Whoever entered what was refused still takes it for stored, until they have dismissed the notice.
    const refused = await createBuildRefusedChangesQuery()(system.db).execute();
    const { unsent } = await findFilesOnlyHere(userId, await findMissingOnServer(system.db));
    return refused.length + unsent > 0;
  };
  // Where nobody can tell, there may be some.
  if (await hasMoreThanServer().catch(() => true)) return system.close();
  await system.purge();
  await forgetStoredSession(userId);
};

type Options = Pick<SignOutRequest, 'destination'>;
type Manner = {
  /** Leaves the user's data here, closed until they sign in again. */
  keepsData?: boolean;
};

/** Signs out the user whose screen this is and wipes their data from this device. */
export const useSignOutAndPurge = ({ destination }: Options = {}) => {
  const { trackEvent } = useTracking();
  const system = useSystem();
  return useCallback(
    async ({ keepsData = false }: Manner = {}) => {
      // Another user has signed in since, and must not be signed out.
      if (system$.peek() !== system) return;
      const server = sessionExpired$.peek() ? null : completeServer$(effectiveUserId$.peek() ?? '').peek();
      if (server && !keepsData) {
        // Without its code, nobody is asked about, and their data stays.
        const asking = import('./askAboutFormerUsers').then(({ askAboutFormerUsers }) => askAboutFormerUsers(server));
        await asking.catch(() => {});
      }
      const purge = async () => {
        await system.purge();
        // Users whose session only expired are still on this device: their data is removed, too, if the server has all
        // of it.
        await Promise.all(usersKnownToServer(server).map(purgeIfSent));
      };
      await signOutAndPurge({ purge: keepsData ? undefined : purge, trackEvent, destination });
    },
    [system, trackEvent, destination],
  );
};
