import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo, useState } from 'react';
import { useIsAtRest } from '#/components/useIsAtRest';
import { isDatabaseClosed } from '#/library/data/isDatabaseClosed';
import { useSystem } from '#/library/data/liveQueries';
import { today$ } from '#/library/locale/deviceLocale';
import { createLogger } from '#/library/logging/createLogger';
import { userSetting$ } from '#/library/storage/userSetting';
import { useAreBookingsKnown } from '#/records/appointments/useAreBookingsKnown';
import { type Crowd, crowdOn, type KnownCrowd } from './crowd';
import { readCrowd } from './readCrowd';

const logger = createLogger('Calendar');

/** Used if reading fails. The calendar opens all the same, and reports by itself if it can't read the visits. */
const UNKNOWN: Crowd = { atOnce: 1, doctors: 1 };

const crowds$ = userSetting$<{ [organizationId: string]: KnownCrowd }>('calendar.weekView.crowds', {});

/**
 * How full the days of a clinic usually are, and at least how full today is. The value is remembered on the device; it
 * is undefined only while it is read for the first time. A new value takes effect when the calendar is opened next, so
 * that the number of days doesn't change while somebody looks at them. Only on a new device it changes once, as the visits
 * have arrived.
 */
export const useCrowd = (organizationId: string) => {
  const system = useSystem();
  const today = useValue(today$);
  const remembered = useMemo(() => {
    const known = crowds$.peek()[organizationId];
    return known && crowdOn(today, known);
  }, [organizationId, today]);
  const [learnt, setLearnt] = useState<{ [organizationId: string]: Crowd }>({});
  const isDue = useIsAtRest() || !remembered;
  const areKnown = useAreBookingsKnown();
  useEffect(() => {
    if (!isDue) return;
    readCrowd(system, organizationId).then(
      (crowd) => {
        if (areKnown) crowds$.set((crowds) => ({ ...crowds, [organizationId]: crowd }));
        setLearnt({ [organizationId]: crowdOn(today, crowd) });
      },
      (error: unknown) => {
        if (!isDatabaseClosed(error)) logger.error('How full the days are cannot be read', error);
        setLearnt({ [organizationId]: UNKNOWN });
      },
    );
  }, [isDue, areKnown, system, organizationId, today]);
  return remembered ?? learnt[organizationId];
};
