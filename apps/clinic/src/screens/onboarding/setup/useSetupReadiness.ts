import { useEffect, useState } from 'react';
import type { SetupReadiness } from '../form/chapters';
import { useResolveSetupReadiness } from './useResolveSetupReadiness';

/** What can be set up in the clinic; undefined until that is known, or the wait was long enough. */
export const useSetupReadiness = (organizationId: string | null) => {
  const resolveSetupReadiness = useResolveSetupReadiness();
  const [known, setKnown] = useState<{ organizationId: string; readiness: SetupReadiness }>();
  useEffect(() => {
    if (!organizationId) return;
    let isOver = false;
    const follow = async () => {
      // A large clinic may take minutes. It is opened when it comes, whatever somebody does meanwhile.
      for (let isAwaited = true; isAwaited && !isOver; ) {
        const readiness = await resolveSetupReadiness({ organizationId, isOver: () => isOver });
        if (!isOver) setKnown({ organizationId, readiness });
        isAwaited = readiness.timedOut;
      }
    };
    void follow();
    return () => {
      isOver = true;
    };
  }, [organizationId, resolveSetupReadiness]);
  return known?.organizationId === organizationId ? known?.readiness : undefined;
};
