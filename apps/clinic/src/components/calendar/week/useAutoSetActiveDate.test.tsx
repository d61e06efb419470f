/*
 * Renders the hook for one week, adds a pending creation, then turns to the next week, and checks
 * which callback runs at each step.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { contiguousDayAxis } from '../dayAxis';
import { useAutoSetActiveDate } from './useAutoSetActiveDate';

it('reports the start of the latest pending creation, and discards it when another page is shown', () => {
  const start = { day: 2, hours: 10, minutes: 30 };
  // Shared by all renders, since a callback with a new identity would run the effects again.
  const shared = { onActiveDateChange: vi.fn(), setPendingCreationTimes: vi.fn() };
  const pageOf = (date: number, pendingCreationTimes = [{ start, end: { ...start, hours: 11 } }]) => ({
    ...shared,
    axis: contiguousDayAxis(new Date(2026, 11, date), 7),
    pendingCreationTimes,
  });
  const { rerender } = renderHook(useAutoSetActiveDate, { initialProps: pageOf(19, []) });
  // The effect that discards also runs on mount, so that call is cleared before the real checks.
  shared.setPendingCreationTimes.mockClear();
  // The axis is a new object but starts at the same time, so nothing is discarded. Day 2 counts
  // from 0 at the 19th, which gives the 21st.
  rerender(pageOf(19));
  expect(shared.onActiveDateChange.mock.calls).toEqual([[new Date(2026, 11, 21, 10, 30)]]);
  expect(shared.setPendingCreationTimes).not.toHaveBeenCalled();
  rerender(pageOf(26));
  expect(shared.setPendingCreationTimes).toHaveBeenCalledWith([]);
});
