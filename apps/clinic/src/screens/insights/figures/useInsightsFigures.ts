import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '../../../library/data/liveQueries';
import { createBuildInsightsMoneyQuery, type InsightsMoney } from './createBuildInsightsMoneyQuery';
import { createBuildMostPerformedTreatmentTypesQuery, createBuildTreatmentStatsQuery } from './treatmentQueries';
import { useShownPeriod } from './useShownPeriod';

/**
 * All that the insights show of one clinic, one period and one currency. Until the first figures are there, the screen
 * waits; after another choice the old ones stay until the new ones are read. `currency` is the one they are in.
 */
export const useInsightsFigures = () => {
  const { organizationId, currency, start, end } = useShownPeriod();
  const builds = useMemo(
    () => ({
      money: createBuildInsightsMoneyQuery(organizationId, currency, start, end),
      stats: createBuildTreatmentStatsQuery(organizationId, currency, start, end),
      types: createBuildMostPerformedTreatmentTypesQuery(organizationId, start, end),
    }),
    [organizationId, currency, start, end],
  );
  const [money] = useLiveSuspenseQuery(builds.money, 'insights:money').data;
  const [treatmentStats] = useLiveSuspenseQuery(builds.stats, 'insights:treatment-stats').data;
  const { data: mostPerformedTypes } = useLiveSuspenseQuery(builds.types, 'insights:most-performed-types');
  const rows = useMemo(
    () =>
      Object.fromEntries(Object.entries(money ?? {}).map(([name, text]) => [name, JSON.parse(text)])) as InsightsMoney,
    [money],
  );
  const { kpi, ...breakdowns } = rows;
  return { currency, kpi: kpi[0], ...breakdowns, treatmentStats, mostPerformedTypes };
};
