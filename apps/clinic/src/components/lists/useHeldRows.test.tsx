/*
 * Swaps a list's rows and key in the middle of a press, under fake timers, and checks that the
 * hook returns the former ones until its timer has run out.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useHeldRows } from './useHeldRows';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const [byName, byAge] = [
  { rows: ['أحمد', 'ليلى'], listKey: 'name' },
  { rows: ['ليلى', 'أحمد'], listKey: 'age' },
];

it.each([
  ['until the click has come', true, 100],
  ['no longer than a press takes', false, 600],
])('keeps the rows as they are during a press, %s', (_until, isReleased, duration) => {
  const { result, rerender } = renderHook(useHeldRows<typeof byName>, { initialProps: byName });
  result.current.pressProps.onPointerDown();
  rerender(byAge);
  expect(result.current).toMatchObject(byName);
  if (isReleased) result.current.pressProps.onPointerUp();
  rerender(byAge);
  expect(result.current).toMatchObject(byName);
  // 100 ms outlasts the 50 ms wait after a release; 600 ms outlasts the 500 ms limit of a press
  // that is never released.
  act(() => void vi.advanceTimersByTime(duration));
  expect(result.current).toMatchObject(byAge);
});
