import { useEffect, useMemo, useState } from 'react';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useSystem } from '#/library/data/liveQueries';
import { userSetting$ } from '#/library/storage/userSetting';
import type { Crowd } from './crowd';
import { readCrowd } from './readCrowd';

/** By clinic. */
const crowds$ = userSetting$<{ [organizationId: string]: Crowd }>('calendar.weekView.crowds', {});

/**
 * How full the days of a clinic usually are, as this device remembers it; undefined for a moment where it is asked for
 * the first time. What is learnt of it while the calendar is open counts when it is opened next: no days may come or go
 * while somebody looks at them.
 */
export const useCrowd = (organizationId: string) => {
  const system = useSystem();
  const remembered = useMemo(() => crowds$.peek()[organizationId], [organizationId]);
  const [learnt, setLearnt] = useState<{ [organizationId: string]: Crowd }>({});
  const isDue = useIsAtRest() || !remembered;
  useEffect(() => {
    if (!isDue) return;
    void readCrowd(system, organizationId).then((crowd) => {
      crowds$.set((crowds) => ({ ...crowds, [organizationId]: crowd }));
      setLearnt({ [organizationId]: crowd });
    });
  }, [isDue, system, organizationId]);
  return remembered ?? learnt[organizationId];
};
