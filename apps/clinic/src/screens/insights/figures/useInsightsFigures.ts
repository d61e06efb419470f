import { useValue } from '@legendapp/state/react';
import { useDeferredValue, useMemo } from 'react';
import { useLiveSuspenseQuery } from '../../../library/data/liveQueries';
import { useOrganization } from '../../../library/user/organizationContext';
import { insightsOptions } from '../insightsOptions';
import { useInsightsCurrency } from '../useInsightsCurrency';
import { createBuildInsightsMoneyQuery, type InsightsMoney } from './createBuildInsightsMoneyQuery';
import { createBuildMostPerformedTreatmentTypesQuery, createBuildTreatmentStatsQuery } from './treatmentQueries';

/**
 * All that the insights show of one clinic, one period and one currency. Until the first figures are there, the screen
 * waits; after another choice the old ones stay until the new ones are read. `currency` is the one they are in.
 */
export const useInsightsFigures = () => {
  const { organizationId } = useOrganization();
  const chosenCurrency = useInsightsCurrency();
  const chosenDates = useValue(insightsOptions.dateRange);
  const asked = useDeferredValue(JSON.stringify([organizationId, chosenCurrency, chosenDates.start, chosenDates.end]));
  const [clinic, currency, start, end] = useMemo(() => {
    const [clinic, currency, start, end] = JSON.parse(asked);
    return [clinic, currency, start === null ? null : new Date(start), end === null ? null : new Date(end)] as const;
  }, [asked]);
  const builds = useMemo(
    () => ({
      money: createBuildInsightsMoneyQuery(clinic, currency, start, end),
      stats: createBuildTreatmentStatsQuery(clinic, currency, start, end),
      types: createBuildMostPerformedTreatmentTypesQuery(clinic, start, end),
    }),
    [clinic, currency, start, end],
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
