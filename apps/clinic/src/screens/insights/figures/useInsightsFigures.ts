import { useCallback } from 'react';
import { useLiveSuspenseQuery, useQueryStarter, useStartLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { type PeriodRange, rangeToDateRange } from '../period/periodRanges';
import { useInsightsCurrency } from '../useInsightsCurrency';
import { createBuildInsightsQueries, insightsFiguresOf } from './createBuildInsightsQueries';
import { useShownPeriod } from './ShownPeriod';

const EARNED = 'insights:earned';
const OTHERS = 'insights:others';

type Rows = readonly Record<string, string>[];

const readFigures = (earned: Rows, others: Rows) => {
  const { kpi, treatmentStats, currencyDataStatus, ...panels } = insightsFiguresOf({
    earned: earned[0],
    others: others[0],
  });
  return { ...panels, kpi: kpi[0], treatmentStats: treatmentStats[0], currencyDataStatus: currencyDataStatus[0] };
};

/** Memoised by the rows, since each panel asks for the same figures. */
const read = new WeakMap<Rows, { others: Rows; figures: ReturnType<typeof readFigures> }>();
const figuresIn = (earned: Rows, others: Rows) => {
  const known = read.get(earned);
  if (known?.others === others) return known.figures;
  const figures = readFigures(earned, others);
  read.set(earned, { others, figures });
  return figures;
};

/** All that the insights show of one clinic, one period and one currency. `currency` is the one they are in. */
export const useInsightsFigures = () => {
  const { organizationId, currency, start, end } = useShownPeriod();
  const { earned, others } = createBuildInsightsQueries(organizationId, currency, start, end);
  useStartLiveQuery(others, OTHERS);
  const { data: earnedRows } = useLiveSuspenseQuery(earned, EARNED, { canWait: true });
  const { data: otherRows } = useLiveSuspenseQuery(others, OTHERS, { canWait: true });
  return { ...figuresIn(earnedRows, otherRows), currency };
};

/** Returns a function that prefetches the figures of a period which is about to be chosen. */
export const useFiguresReader = () => {
  const startQuery = useQueryStarter();
  const { organizationId } = useOrganization();
  const currency = useInsightsCurrency();
  return useCallback(
    (range: PeriodRange) => {
      const { start, end } = rangeToDateRange(range);
      const { earned, others } = createBuildInsightsQueries(organizationId, currency, start, end);
      startQuery(earned, EARNED);
      startQuery(others, OTHERS);
    },
    [startQuery, organizationId, currency],
  );
};
