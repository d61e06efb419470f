import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { TableName } from '@quorvelane/domain/tables';
import { useEffect } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import {
  bucketDataScale,
  flushQueryTimings,
  LARGEST_SCALE_ROWS,
  setDataScale,
  setQueryTimingSinks,
} from '#/library/data/queryTiming';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { countRows } from '../paging/countRows';

const FLUSH_INTERVAL_MS = 5 * MINUTE_MS;
const MEASURE_INTERVAL_MS = HOUR_MS;

const logger = createLogger('queryTiming');

/** Tells the analytics client how long queries take, for as long as it is mounted. */
export function QueryTimingReporter() {
  const { trackEvent } = useTracking();

  useEffect(() => {
    setQueryTimingSinks({
      slow: ({ durationMs, ...sample }, dataScale) =>
        trackEvent('perf:slow_query', { ...sample, durationMs: Math.round(durationMs), dataScale }),
      summary: (rows, dataScale) => {
        for (const row of rows) trackEvent('perf:query_summary', { ...row, dataScale });
      },
    });
    const timer = setInterval(flushQueryTimings, FLUSH_INTERVAL_MS);
    return () => {
      clearInterval(timer);
      flushQueryTimings();
      setQueryTimingSinks({});
    };
  }, [trackEvent]);
  return null;
}

/**
 * Measures how large the clinic is, for the reports on slow queries. Counting the rows of these tables holds up other
 * queries, so it is mounted once the first screen rests, and counts no more than it needs.
 */
export function DataScaleMeter({ tables }: { tables: readonly TableName[] }) {
  const { db } = useSystem();
  useEffect(() => {
    let isGone = false;
    const measure = async () => {
      let rowCount = 0;
      for (const table of tables) {
        const rows = db.selectFrom(table).limit(LARGEST_SCALE_ROWS - rowCount);
        rowCount += await countRows({ db }, rows);
      }
      if (!isGone) setDataScale(bucketDataScale(rowCount));
    };
    const measureAnew = () => measure().catch((error) => logger.warn('The rows were not counted', error));
    void measureAnew();
    const timer = setInterval(measureAnew, MEASURE_INTERVAL_MS);
    return () => {
      isGone = true;
      clearInterval(timer);
    };
  }, [db, tables]);
  return null;
}
