/*
 * Checks which days the calendar's axis contains for given hours, settings and columns, and that
 * equal days yield the same object. The hook reads the hours and the setting from shared
 * observables, so each test sets both before it renders.
 */
import { renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { hideOffDays$, workSchedule$ } from './calendarHours';
import { useCalendarDayAxis } from './useCalendarDayAxis';
import { buildWorkScheduleState, NO_SCHEDULE } from './workSchedule';

const openOn = (...days: string[]) =>
  buildWorkScheduleState(days.map((dayOfWeek) => ({ dayOfWeek, startsAt: '09:00', endsAt: '17:00' })));
const TO_THURSDAY = openOn('sunday', 'monday', 'tuesday', 'wednesday', 'thursday');
/**
 * The only period ends before it starts. Such hours must not hide the whole week.
 */
const CLOSED = buildWorkScheduleState([{ dayOfWeek: 'sunday', startsAt: '17:00', endsAt: '09:00' }]);
/**
 * A Saturday, which `TO_THURSDAY` leaves closed, at 15:00 and not at midnight.
 */
const SATURDAY = new Date(2026, 11, 19, 15);

const WEEK = { originDate: SATURDAY, numColumns: 7, enabled: true, scheduleReady: true };
const wrapper = ({ children }: { children: ReactNode }) => <LocaleProvider locale="ar-SY">{children}</LocaleProvider>;

// The last column lists the expected days of December 2026. Seven calendar days from the 19th
// leave the 20th to 24th open, while three columns are filled with open days, from the 20th to the
// 22nd.
it.each([
  ['the open days of a week', TO_THURSDAY, true, {}, '20 21 22 23 24'],
  ['as many open days as there are columns', TO_THURSDAY, true, { numColumns: 3 }, '20 21 22'],
  ['one open day', TO_THURSDAY, true, { numColumns: 1.9 }, '20'],
  [
    'a week, where the columns count open days only',
    TO_THURSDAY,
    true,
    { numColumns: 5, columnsMeaning: 'visible-columns' as const },
    '20 21 22 23 24',
  ],
  ['all days unless the user hides them', TO_THURSDAY, false, {}, '19 20 21 22 23 24 25'],
  ['all days where none may be hidden', TO_THURSDAY, true, { enabled: false }, '19 20 21 22 23 24 25'],
  ['all days until the working hours have loaded', TO_THURSDAY, true, { scheduleReady: false }, '19 20 21 22 23 24 25'],
  ['all days of a clinic without hours', NO_SCHEDULE, true, {}, '19 20 21 22 23 24 25'],
  ['all days of a clinic that never opens', CLOSED, true, {}, '19 20 21 22 23 24 25'],
])('shows %s', (_, schedule, isHiding, more, days) => {
  workSchedule$.set(schedule);
  hideOffDays$.set(isHiding);
  const { result } = renderHook(() => useCalendarDayAxis({ ...WEEK, ...more }), { wrapper });
  expect(result.current.axis.dates.map((date) => date.getDate()).join(' ')).toBe(days);
});

it('returns the same object for the same days', () => {
  workSchedule$.set(TO_THURSDAY);
  hideOffDays$.set(true);
  const { result, rerender } = renderHook((originDate: Date) => useCalendarDayAxis({ ...WEEK, originDate }), {
    wrapper,
    initialProps: SATURDAY,
  });
  const { axis } = result.current;
  // An hour later on the same day: a new `Date`, but the same axis.
  rerender(new Date(2026, 11, 19, 16));
  expect(result.current.axis).toBe(axis);
  // The axis of the following page is requested before it is shown, and showing it must return
  // that very object. It starts on Sunday the 27th, as Friday and Saturday are closed.
  const next = result.current.axisAt(axis.nextOrigin());
  rerender(axis.nextOrigin());
  expect(result.current.axis).toBe(next);
  expect(next.dates[0]).toEqual(new Date(2026, 11, 27));
});
