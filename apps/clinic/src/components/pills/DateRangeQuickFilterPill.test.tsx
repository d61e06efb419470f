/*
 * Checks the text and the accessible name of the pill for no range, for ranges that match a preset
 * and for one that matches none. The clock is faked just before midnight on 24 December 2026, so
 * that the expected words stay true whenever the tests run. Each test renders through `show`,
 * which puts the locale and safe-area providers around the pill.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startDeviceLocale } from '#/library/locale/deviceLocale';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { Temporal } from '#/utils/plainDates';
import { windowMetrics } from '#test/windowMetrics';
import type { PlainDateRange } from '../dates/dateRange';
import { DateRangeQuickFilterPill } from './DateRangeQuickFilterPill';

beforeEach(() => {
  // Months count from 0, so 11 is December. After the second that is added below, it is 23:59:59.
  vi.useFakeTimers({ now: new Date(2026, 11, 24, 23, 59, 58) });
  startDeviceLocale();
  // It reads the date once a second, and so moves on from the real one.
  vi.advanceTimersByTime(1_000);
});
afterEach(() => {
  // Unmounts first, while the clock that any running timers belong to is still in place.
  cleanup();
  vi.useRealTimers();
});

const rangeOf = (start: string, end = start): PlainDateRange => ({
  start: Temporal.PlainDate.from(start),
  end: Temporal.PlainDate.from(end),
});

const show = (value: PlainDateRange | null) => {
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <DateRangeQuickFilterPill label="تاريخ الدفع" value={value} onChange={() => {}} testID="dates" />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  return screen.getByTestId('dates');
};

it.each([
  [null, 'تاريخ الدفع', 'تاريخ الدفع'],
  [rangeOf('2026-12-24'), 'اليوم', 'تاريخ الدفع: اليوم'],
  [rangeOf('2026-12-01', '2026-12-31'), 'هذا الشهر', 'تاريخ الدفع: هذا الشهر'],
  [rangeOf('2026-12-03', '2026-12-05'), /^3 .+ – 5 .+ 2026$/, /^تاريخ الدفع: 3 .+ 2026$/],
])('describes the range %o', (range, text, label) => {
  const pill = show(range);
  expect(pill.textContent).toEqual(typeof text === 'string' ? text : expect.stringMatching(text));
  expect(pill.getAttribute('aria-label')).toEqual(typeof label === 'string' ? label : expect.stringMatching(label));
});

it('changes "today" to "yesterday" at midnight on a screen that stays open', () => {
  const pill = show(rangeOf('2026-12-24'));
  expect(pill.textContent).toBe('اليوم');
  // Goes from 23:59:59 to 00:00:01 on the 25th. The test doesn't render again, so the pill has to
  // notice the new day itself.
  act(() => vi.advanceTimersByTime(2_000));
  expect(pill.textContent).toBe('أمس');
});
