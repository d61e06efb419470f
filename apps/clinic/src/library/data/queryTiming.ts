/**
 * Keeps the latest run times and row counts of each query in memory, and hands them to two
 * callbacks: a slow run at once, a summary of all queries at each flush. Samples, callbacks and
 * scale are shared by the whole module. The scale passed on is the one set at the time of the
 * report, and a report without a callback is lost.
 */
export type QueryTimingSample = {
  /** An area and a query, as in "dashboard:todos". */
  name: string;
  durationMs: number;
  rowCount: number;
  suspense: boolean;
};

/** Roughly how much the device holds: it tells a slow query from a big clinic. */
export type DataScale = 'xs' | 's' | 'm' | 'l';

export type QueryTimingSummary = {
  name: string;
  p50Ms: number;
  p95Ms: number;
  maxMs: number;
  /**
   * Counts the samples kept since the last flush, so it stops at 500.
   */
  executions: number;
  medianRows: number;
};

export type QueryTimingSinks = {
  slow?: (sample: QueryTimingSample, scale: DataScale) => void;
  summary?: (rows: QueryTimingSummary[], scale: DataScale) => void;
};

export const SLOW_QUERY_THRESHOLD_MS = 200;
const MAX_SAMPLES = 500;

/**
 * Both arrays of an entry have the same length, and an index means the same run in both.
 */
const samples = new Map<string, { durations: number[]; rowCounts: number[] }>();
let sinks: QueryTimingSinks = {};
let scale: DataScale = 'xs';

export const recordQueryTiming = (sample: QueryTimingSample) => {
  const known = samples.get(sample.name) ?? { durations: [], rowCounts: [] };
  samples.set(sample.name, known);
  if (known.durations.length >= MAX_SAMPLES) {
    known.durations.shift();
    known.rowCounts.shift();
  }
  known.durations.push(sample.durationMs);
  known.rowCounts.push(sample.rowCount);
  if (sample.durationMs >= SLOW_QUERY_THRESHOLD_MS) sinks.slow?.(sample, scale);
};

/**
 * Expects ascending numbers. Of four, p = 50 takes index 2, the third; the upper bound keeps p =
 * 100 within the list, and an empty list gives 0.
 */
const percentile = (sorted: readonly number[], p: number) =>
  sorted[Math.min(sorted.length - 1, Math.floor((p / 100) * sorted.length))] ?? 0;

/** Returns the recorded timings, one entry for each query, and starts anew. */
export const flushQueryTimings = () => {
  const rows = [...samples].map(([name, { durations, rowCounts }]): QueryTimingSummary => {
    const sorted = [...durations].sort((a, b) => a - b);
    return {
      name,
      p50Ms: Math.round(percentile(sorted, 50)),
      p95Ms: Math.round(percentile(sorted, 95)),
      maxMs: Math.round(sorted.at(-1) ?? 0),
      executions: durations.length,
      medianRows: Math.round(
        percentile(
          [...rowCounts].sort((a, b) => a - b),
          50,
        ),
      ),
    };
  });
  // Cleared before the callback runs, so that an error in it can't have the same runs reported
  // twice.
  samples.clear();
  if (rows.length > 0) sinks.summary?.(rows, scale);
};

export const setQueryTimingSinks = (next: QueryTimingSinks) => {
  sinks = next;
};

export const setDataScale = (next: DataScale) => {
  scale = next;
};

/** From here on, more rows make no difference. */
export const LARGEST_SCALE_ROWS = 50_000;

export const bucketDataScale = (rowCount: number): DataScale =>
  rowCount < 1000 ? 'xs' : rowCount < 10_000 ? 's' : rowCount < LARGEST_SCALE_ROWS ? 'm' : 'l';

export const resetQueryTimings = () => {
  samples.clear();
  sinks = {};
  scale = 'xs';
};
