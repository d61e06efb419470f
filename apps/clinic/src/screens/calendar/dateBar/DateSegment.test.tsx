/*
 * Checks that a date can be typed into the picker of the date segment while the calendar turns
 * underneath. A small calendar holds the start of the week, passes it to the segment and prints it
 * as a status, which the test reads after the last key.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { plainDateToDate, Temporal, toPlainDate } from '#/utils/plainDates';
import { windowMetrics } from '#test/windowMetrics';
import { DateSegment } from './DateSegment';

// The test pins the clock, which would otherwise stay pinned for later tests.
afterEach(() => void vi.useRealTimers());

/** Turns to the week of a date, as the calendar does. */
function Calendar() {
  const [start, setStart] = useState(() => plainDateToDate(Temporal.PlainDate.from('2026-06-13')));
  const turn = (date: Date) => {
    const day = toPlainDate(date);
    // Goes back to Saturday, given that dayOfWeek runs from Monday as 1 to Sunday as 7. Tuesday, 1
    // December 2026, gives (2 + 1) % 7 = 3 days back, 28 November; a Saturday gives 0 and stays.
    setStart(plainDateToDate(day.subtract({ days: (day.dayOfWeek + 1) % 7 })));
  };
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <DateSegment startDate={start} onPick={turn} showsToday={false} />
        <p role="status">{toPlainDate(start).toString()}</p>
      </LocaleProvider>
    </SafeAreaProvider>
  );
}

it.each([
  ['1/12', '2026-11-28'],
  ['15/12/2025', '2025-12-13'],
])('turns to %s, though its first digits are a date, too', async (typed, week) => {
  // Without fake timers switched on, this mocks the date alone, so the delays of user-event still
  // run.
  vi.setSystemTime('2026-06-15');
  const user = userEvent.setup();
  render(<Calendar />);
  await user.click(screen.getByTestId('calendar-date-segment'));
  await user.type(await screen.findByPlaceholderText('يوم/شهر/سنة'), typed);
  expect(screen.getByRole('status', { hidden: true }).textContent).toBe(week);
});
