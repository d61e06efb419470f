import { useEffect, useMemo, useState } from 'react';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { userSetting$ } from '#/library/storage/userSetting';
import type { Crowd } from './crowd';
import { readCrowd } from './readCrowd';

const logger = createLogger('Calendar');

/** Used if reading fails. The calendar opens all the same, and reports by itself if it can't read the visits. */
const UNKNOWN: Crowd = { atOnce: 1, doctors: 1 };

const crowds$ = userSetting$<{ [organizationId: string]: Crowd }>('calendar.weekView.crowds', {});

/**
 * How full the days of a clinic usually are. The value is remembered on the device; it is undefined only while it is
 * read for the first time. A new value takes effect when the calendar is opened next, so that the number of days
 * doesn't change while somebody looks at them.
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
