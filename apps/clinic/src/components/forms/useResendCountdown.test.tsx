/*
 * Drives the countdown hook with a fake clock, so that seconds pass at once and the given moment
 * stays an exact distance away.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useResendCountdown } from './useResendCountdown';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const passSecond = () => act(() => vi.advanceTimersByTime(1000));

it('counts down to 0, stays there, and begins anew with another moment', () => {
  // 1200 ms round up to 2; after one second the 200 ms left still count as 1, and after two the
  // moment has passed.
  const { result, rerender } = renderHook(useResendCountdown, { initialProps: new Date(Date.now() + 1200) });
  const seen = [result.current];
  for (let second = 0; second < 3; second++) {
    passSecond();
    seen.push(result.current);
  }
  expect(seen).toEqual([2, 1, 0, 0]);
  expect(vi.getTimerCount()).toBe(0);
  rerender(new Date(Date.now() + 30_000));
  expect(result.current).toBe(30);
  passSecond();
  expect(result.current).toBe(29);
});

it('is 0 without a moment', () => {
  expect(renderHook(() => useResendCountdown(null)).result.current).toBe(0);
});
