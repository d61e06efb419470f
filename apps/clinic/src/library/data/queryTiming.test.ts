/*
 * Feeds run times to the module and checks what reaches its two callbacks, which are mocks here.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import {
  bucketDataScale,
  flushQueryTimings,
  recordQueryTiming,
  resetQueryTimings,
  setDataScale,
  setQueryTimingSinks,
} from './queryTiming';

const slow = vi.fn();
const summary = vi.fn();
const record = (durationMs: number, rowCount = 1) =>
  recordQueryTiming({ name: 'dashboard:todos', durationMs, rowCount, suspense: false });

beforeEach(() => {
  vi.clearAllMocks();
  resetQueryTimings();
  // Set after the reset, which removes the callbacks.
  setQueryTimingSinks({ slow, summary });
});

it('reports a slow run at once, with the size of the clinic', () => {
  setDataScale('l');
  record(199.9);
  record(200);
  expect(slow).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ durationMs: 200 }), 'l');
});

// With four runs, the median is at index floor(0.5 * 4) = 2 of the sorted times: 30. For p95 it is
// floor(3.8) = 3: 40.
it.each([
  [[40, 10, 30, 20], { p50Ms: 30, p95Ms: 40, maxMs: 40, executions: 4 }],
  [[7.5], { p50Ms: 8, p95Ms: 8, maxMs: 8, executions: 1 }],
])('sums up runs of %j ms', (durations, expected) => {
  for (const duration of durations) record(duration);
  flushQueryTimings();
  // Nothing is left for the second flush, so it reports nothing.
  flushQueryTimings();
  expect(summary).toHaveBeenCalledExactlyOnceWith([expect.objectContaining(expected)], 'xs');
});

it('forgets the oldest runs first', () => {
  record(10_000);
  // The 500th of these pushes out the run of 10,000 ms.
  for (let run = 0; run < 500; run++) record(1, 9);
  flushQueryTimings();
  expect(summary.mock.calls[0]?.[0]).toMatchObject([{ executions: 500, maxMs: 1, medianRows: 9 }]);
});

it('measures a clinic by its rows', () => {
  const sizes = [999, 1000, 9999, 10_000, 49_999, 50_000];
  expect(sizes.map(bucketDataScale)).toEqual(['xs', 's', 's', 'm', 'm', 'l']);
});
