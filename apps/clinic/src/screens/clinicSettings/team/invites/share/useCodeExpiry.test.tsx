/*
 * Checks the countdown of `useCodeExpiry` with fake timers and a clock that starts at noon, from
 * which the expiry times are counted, and clears the shared `serverLead$` after each test.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { serverLead$ } from '#/library/api/serverClock';
import { useCodeExpiry } from './useCodeExpiry';

const NOON = Date.UTC(2026, 2, 1, 12);

beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
});
afterEach(() => {
  cleanup();
  serverLead$.set(null);
  vi.useRealTimers();
});

const show = (expiresAt: string | null) => renderHook(() => useCodeExpiry(expiresAt)).result;
const inMs = (ms: number) => new Date(NOON + ms).toISOString();

it('counts down, expires in time, and then stops', () => {
  const shown = show(inMs(2.5 * MINUTE_MS));
  // Minutes are rounded up: 2.5 left shows 3, and one minute later 1.5 left shows 2.
  expect(shown.current.minutes).toBe(3);
  act(() => vi.advanceTimersByTime(MINUTE_MS));
  expect(shown.current.minutes).toBe(2);
  act(() => vi.advanceTimersByTime(1.5 * MINUTE_MS));
  expect(shown.current.isExpired).toBe(true);
  expect(vi.getTimerCount()).toBe(0);
});

it('shows an expired code as valid again once a wrong device clock is corrected', () => {
  const shown = show(inMs(-60 * MINUTE_MS));
  expect(shown.current.isExpired).toBe(true);
  // Puts the server's clock 70 minutes before noon. The code ends 60 minutes before noon, so 10
  // minutes remain.
  const lead = NOON - 70 * MINUTE_MS - performance.now();
  act(() => serverLead$.set({ least: lead, most: lead }));
  expect(shown.current.minutes).toBe(10);
});
