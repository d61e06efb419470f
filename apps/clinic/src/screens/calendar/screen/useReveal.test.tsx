/*
 * Checks that useReveal requests a scroll to the current time when the grid takes the place of the
 * agenda list, provided the axis has a column for today.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { DayAxis } from '#/components/calendar/dayAxis';
import { useReveal } from './useReveal';

afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['today', 0, { hours: 12, minutes: 9 }],
  ['another day', -1, null],
])('scrolls to the current time when the grid replaces a list, but only today’s: %s', (_, column, request) => {
  // The hook reads the clock when it makes the request, so time is frozen at 12:09, on 8 March
  // since months count from 0.
  vi.useFakeTimers({ now: new Date(2027, 2, 8, 12, 9) });
  const options = {
    axis: { columnForDate: () => column } as unknown as DayAxis,
    openMask: null,
    visibleTimeRange: undefined,
    goToDate: () => {},
    goToToday: () => {},
  };
  // The first render only records that the list is shown; the request can come no earlier than the
  // switch.
  const { result, rerender } = renderHook(useReveal, { initialProps: { ...options, isAgenda: true } });
  expect(result.current.scrollToTimeRequest).toBeNull();
  rerender({ ...options, isAgenda: false });
  expect(result.current.scrollToTimeRequest).toEqual(request);
});
