import { recordQueryTiming } from '#/library/data/queryTiming';

/** Runs a query of a list and records under its name how long it took; one that fails leaves no trace. */
export const timeListQuery = async <Result>(name: string | undefined, run: () => Promise<Result>): Promise<Result> => {
  const startedAt = performance.now();
  const result = await run();
  if (name) {
    const rowCount = Array.isArray(result) ? result.length : 0;
    recordQueryTiming({ name, durationMs: performance.now() - startedAt, rowCount, suspense: false });
  }
  return result;
};
