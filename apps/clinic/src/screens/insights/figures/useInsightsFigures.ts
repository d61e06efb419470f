import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '../../../library/data/liveQueries';
import { createBuildInsightsQuery, type InsightsFigures } from './createBuildInsightsQuery';
import { useShownPeriod } from './useShownPeriod';

/**
 * All that the insights show of one clinic, one period and one currency. Until the first figures are there, the screen
 * waits; after another choice the old ones stay until the new ones are read. `currency` is the one they are in.
 */
export const useInsightsFigures = () => {
  const { organizationId, currency, start, end } = useShownPeriod();
  const build = useMemo(
    () => createBuildInsightsQuery(organizationId, currency, start, end),
    [organizationId, currency, start, end],
  );
  const [row] = useLiveSuspenseQuery(build, 'insights:figures', { isPatient: true }).data;
  return useMemo(() => {
    const { kpi, treatmentStats, currencyDataStatus, ...panels } = Object.fromEntries(
      Object.entries(row ?? {}).map(([name, rows]) => [name, JSON.parse(rows)]),
    ) as InsightsFigures;
    return {
      ...panels,
      currency,
      kpi: kpi[0],
      treatmentStats: treatmentStats[0],
      currencyDataStatus: currencyDataStatus[0],
    };
  }, [row, currency]);
};
