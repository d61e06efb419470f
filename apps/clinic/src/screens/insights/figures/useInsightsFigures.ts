import { useCallback } from 'react';
import { useLiveSuspenseQuery, useQueryStarter } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { type PeriodRange, rangeToDateRange } from '../period/periodRanges';
import { useInsightsCurrency } from '../useInsightsCurrency';
import { createBuildInsightsQuery, type InsightsFigures } from './createBuildInsightsQuery';
import { useShownPeriod } from './ShownPeriod';

const NAME = 'insights:figures';

/** All that the insights show of one clinic, one period and one currency. `currency` is the one they are in. */
export const useInsightsFigures = () => {
  const { organizationId, currency, start, end } = useShownPeriod();
  const build = createBuildInsightsQuery(organizationId, currency, start, end);
  const { data } = useLiveSuspenseQuery(build, NAME, { canWait: true });
  return { ...(data[0] as InsightsFigures), currency };
};

/** Returns a function that prefetches the figures of a period which is about to be chosen. */
export const useFiguresReader = () => {
  const startQuery = useQueryStarter();
  const { organizationId } = useOrganization();
  const currency = useInsightsCurrency();
  return useCallback(
    (range: PeriodRange) => {
      const { start, end } = rangeToDateRange(range);
      startQuery(createBuildInsightsQuery(organizationId, currency, start, end), NAME);
    },
    [startQuery, organizationId, currency],
  );
};
