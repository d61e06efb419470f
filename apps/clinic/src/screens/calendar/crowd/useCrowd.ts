import { useEffect, useMemo, useState } from 'react';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { userSetting$ } from '#/library/storage/userSetting';
import type { Crowd } from './crowd';
import { readCrowd } from './readCrowd';

const logger = createLogger('Calendar');

/** The calendar opens all the same, and tells itself whether it can read the visits. */
const UNKNOWN: Crowd = { atOnce: 1, doctors: 1 };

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
    readCrowd(system, organizationId).then(
      (crowd) => {
        crowds$.set((crowds) => ({ ...crowds, [organizationId]: crowd }));
        setLearnt({ [organizationId]: crowd });
      },
      (error: unknown) => {
        logger.error('How full the days are cannot be read', error);
        setLearnt({ [organizationId]: UNKNOWN });
      },
    );
  }, [isDue, system, organizationId]);
  return remembered ?? learnt[organizationId];
};
