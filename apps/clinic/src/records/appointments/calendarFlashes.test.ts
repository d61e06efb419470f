/*
 * Checks with fake timers that a second flash gets its full 1600 ms, because the first flash's
 * timer is cleared.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { calendarDateFlash$, flashCalendarDate } from './calendarFlashes';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const at = (day: number, hours = 0, minutes = 0) => new Date(2026, 11, day, hours, minutes);

it.each([
  ['of the same day', 22, 22],
  ['of another', 22, 23],
])('lasts its whole time when a second flash %s follows', (_, first, second) => {
  flashCalendarDate(at(first, 23, 59));
  vi.advanceTimersByTime(1000);
  flashCalendarDate(at(second, 0, 1));
  // Without that clearing, the first timer would fire 600 ms after the second flash.
  vi.advanceTimersByTime(1599);
  expect(calendarDateFlash$.peek()).toBe(at(second).getTime());
  vi.advanceTimersByTime(1);
  expect(calendarDateFlash$.peek()).toBeNull();
});
