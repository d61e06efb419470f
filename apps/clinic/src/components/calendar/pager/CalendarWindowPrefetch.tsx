import { endOfDay } from 'date-fns';
import { useEffect, useMemo, useState } from 'react';
import type { BuildQuery } from '#/library/data/LiveQuery';
import { usePrefetchLiveQueries } from '#/library/data/liveQueries';
import type { DayAxis } from '../dayAxis';

const RESTS_AFTER_MS = 400;

type Props<Row> = {
  /** The shown days. */
  axis: DayAxis;
  axisAt: (origin: Date) => DayAxis;
  /** Prefetches the pages from `fromStep` to `reach` steps away, on each side. The nearest may be rendered already. */
  reach: number;
  fromStep: number;
  /** The query of the page with these days. The page itself must use the same builder. */
  buildQuery: (start: Date, end: Date) => BuildQuery<Row>;
};

/** Prefetches the rows of the surrounding pages, once the user stays at one. */
export function CalendarWindowPrefetch<Row>({ axis, axisAt, reach, fromStep, buildQuery }: Props<Row>) {
  const start = axis.rangeStart.getTime();
  const [restsAt, setRestsAt] = useState<number>();
  useEffect(() => {
    const timer = setTimeout(() => setRestsAt(start), RESTS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [start]);

  const builds = useMemo(() => {
    if (restsAt !== axis.rangeStart.getTime()) return [];
    const around: DayAxis[] = [];
    let next = axis;
    let previous = axis;
    for (let step = 1; step <= reach; step++) {
      next = axisAt(next.nextOrigin());
      previous = axisAt(previous.previousOrigin());
      if (step >= fromStep) around.push(next, previous);
    }
    return around.map(({ rangeStart, rangeEnd }) => buildQuery(rangeStart, endOfDay(rangeEnd)));
  }, [restsAt, axis, axisAt, reach, fromStep, buildQuery]);
  usePrefetchLiveQueries(builds);
  return null;
}
