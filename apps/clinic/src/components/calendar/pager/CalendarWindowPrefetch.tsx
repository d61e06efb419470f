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
  /** How many pages to get ready on each side, and from which on: the nearest may be drawn already. */
  reach: number;
  fromStep: number;
  /** What the page of these days reads. It must give the same builder to both. */
  buildQuery: (start: Date, end: Date) => BuildQuery<Row>;
};

/** Gets the rows of the pages around ready, once the user stays at one. */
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
