/*
 * Renders the hook inside a Syrian locale with Latin digits and always writes 22 December 2026,
 * while the pretended present varies from row to row.
 */
import { renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from './LocaleProvider';
import { useShortDate } from './useShortDate';

afterEach(() => void vi.useRealTimers());

// The year depends on distance, not on the calendar year: in January 2027 it is left out, though
// the year differs, and in May 2026 it is written, though the year is the same.
it.each([
  ['22 كانون الأول', {}, [2027, 0, 5]],
  ['22 كانون الأول', {}, [2026, 6, 1]],
  ['22 كانون الأول 2026', {}, [2027, 3, 1]],
  ['22 كانون الأول 2026', {}, [2026, 4, 1]],
  ['22 كانون الأول 2026', {}, [2027, 6, 1]],
  ['الثلاثاء 22 كانون الأول', { withWeekday: true }, [2026, 11, 1]],
  ['الثلاثاء 22 كانون الأول 2026', { withWeekday: true }, [2025, 5, 1]],
  ['22 كانون الأول، 15:30', { withTime: true }, [2026, 11, 1]],
] as const)('writes %s', (text, parts, [year, month, day]) => {
  // Without fake timers this replaces only the date, which the hook's callback reads at each call.
  vi.setSystemTime(new Date(year, month, day));
  const wrapper = ({ children }: { children: ReactNode }) => (
    <LocaleProvider locale="ar-SY-u-nu-latn-hc-h23" hourCycle="h23">
      {children}
    </LocaleProvider>
  );
  const { result } = renderHook(useShortDate, { wrapper });
  expect(result.current(new Date(2026, 11, 22, 15, 30), parts)).toBe(text);
});
