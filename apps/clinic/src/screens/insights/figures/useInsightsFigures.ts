import { useCallback } from 'react';
import { useLiveSuspenseQuery, useQueryStarter } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { type PeriodRange, rangeToDateRange } from '../period/periodRanges';
import { useInsightsCurrency } from '../useInsightsCurrency';
import { createBuildInsightsQuery, type InsightsFigures } from './createBuildInsightsQuery';
import { useShownPeriod } from './ShownPeriod';

const QUERY = 'insights:figures';

const parse = ([row]: readonly Record<string, string>[]) => {
  const { kpi, treatmentStats, currencyDataStatus, ...panels } = Object.fromEntries(
    Object.entries(row ?? {}).map(([name, rows]) => [name, JSON.parse(rows)]),
  ) as InsightsFigures;
  return { ...panels, kpi: kpi[0], treatmentStats: treatmentStats[0], currencyDataStatus: currencyDataStatus[0] };
};

/** Memoised by the query's rows, since each panel asks for the same figures. */
const parsed = new WeakMap<object, ReturnType<typeof parse>>();
const figuresIn = (rows: Parameters<typeof parse>[0]) => {
  const figures = parsed.get(rows) ?? parse(rows);
  parsed.set(rows, figures);
  return figures;
};

/** All that the insights show of one clinic, one period and one currency. `currency` is the one they are in. */
export const useInsightsFigures = () => {
  const { organizationId, currency, start, end } = useShownPeriod();
  const build = createBuildInsightsQuery(organizationId, currency, start, end);
  const { data } = useLiveSuspenseQuery(build, QUERY, { canWait: true });
  return { ...figuresIn(data), currency };
};

/** Returns a function that prefetches the figures of a period which is about to be chosen. */
export const useFiguresReader = () => {
  const startQuery = useQueryStarter();
  const { organizationId } = useOrganization();
  const currency = useInsightsCurrency();
  return useCallback(
    (range: PeriodRange) => {
      const { start, end } = rangeToDateRange(range);
      startQuery(createBuildInsightsQuery(organizationId, currency, start, end), QUERY);
    },
    [startQuery, organizationId, currency],
  );
};
