/*
 * Checks which weeks are prefetched around the shown one, and when. The mocked hook records the
 * list of its latest call, so `read.weeks` is what the last render asked for, including an empty
 * list. Fake timers must be set before rendering, as the component starts its 400 ms wait when it
 * mounts.
 */
import { act, render } from '@testing-library/react';
import { addDays } from 'date-fns';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DayAxis } from '../dayAxis';
import { CalendarWindowPrefetch } from './CalendarWindowPrefetch';

/**
 * `vi.mock` is moved above the imports, so what its factory uses must be hoisted as well.
 */
const read = vi.hoisted(() => ({ weeks: [] as string[] }));
vi.mock('#/library/data/liveQueries', () => ({
  usePrefetchLiveQueries: (weeks: string[]) => {
    read.weeks = weeks;
  },
}));

const axisAt = (origin: Date) =>
  ({
    rangeStart: origin,
    rangeEnd: addDays(origin, 6),
    nextOrigin: () => addDays(origin, 7),
    previousOrigin: () => addDays(origin, -7),
  }) as DayAxis;
const buildQuery = ((start: Date, end: Date) => `${start.getDate()}-${end.getDate()}`) as never;

const week = (origin: Date, reach = 2, fromStep = 2) => (
  <CalendarWindowPrefetch {...{ axis: axisAt(origin), axisAt, reach, fromStep, buildQuery }} />
);

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));

it('prefetches pages in both directions, the nearest first', () => {
  const { rerender } = render(week(new Date(2026, 2, 10)));
  pass(400);
  expect(read.weeks).toEqual(['24-30', '24-2']);
  // The start of the week is unchanged, so the nearer pages are added without another wait.
  rerender(week(new Date(2026, 2, 10), 2, 1));
  expect(read.weeks).toEqual(['17-23', '3-9', '24-30', '24-2']);
});

it('prefetches nothing while the user goes from page to page', () => {
  const { rerender } = render(week(new Date(2026, 2, 10)));
  pass(400);
  for (const day of [17, 24, 31]) {
    rerender(week(new Date(2026, 2, day)));
    expect(read.weeks).toEqual([]);
    pass(399);
    expect(read.weeks).toEqual([]);
  }
  pass(1);
  expect(read.weeks).toEqual(['14-20', '17-23']);
});
