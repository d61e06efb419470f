/*
 * Drives the hook through a component that draws nothing and hands its latest result to the tests.
 * They call the returned functions and read the days back from the axis, so the address, the clock
 * and the time zone are tested together.
 */
import { act } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { timeZone$, today$ } from '#/library/locale/deviceLocale';
import { openTestClinic } from '#test/openTestClinic';
import { useCalendarWindow } from './useCalendarWindow';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * Replaced on every render, so it must be read anew after each act.
 */
let shown: ReturnType<typeof useCalendarWindow>;
function Calendar({ numColumns }: { numColumns: number }) {
  const columns = { isAuto: true, effective: numColumns, source: 'default' as const, autoCount: 5, capacity: 14 };
  shown = useCalendarWindow({ columns, numColumns, isAgenda: false, scheduleReady: true });
  return null;
}
const show = (numColumns: number) =>
  clinic.show(
    <EmbeddedAddress>
      <Calendar numColumns={numColumns} />
    </EmbeddedAddress>,
  );
const daysOf = () => shown.axis.dates.map((date) => date.getDate());
/**
 * Months count from zero: 5 is June.
 */
const day = (date: number) => new Date(2026, 5, date);

it('opens one day alone, and returns to the days among which it was', async () => {
  await show(5);
  act(() => shown.goToDate(day(10)));
  act(() => shown.toggleDay?.(day(12)));
  expect(daysOf()).toEqual([12]);
  // Turning moves the opened day and leaves the stored start of the five days at the 10th.
  act(() => shown.turn(1));
  expect(daysOf()).toEqual([13]);
  act(() => shown.toggleDay?.(day(13)));
  // The 13th lies within the 10th to the 14th, so that page comes back as it was.
  expect(daysOf()).toEqual([10, 11, 12, 13, 14]);

  // If the user has gone far from those days, it returns to the days around the opened one.
  act(() => shown.toggleDay?.(day(14)));
  act(() => shown.goToDate(day(25)));
  act(() => shown.toggleDay?.(day(25)));
  // The 25th lies outside the 10th to the 14th, so it becomes the start of a new page.
  expect(daysOf()).toEqual([25, 26, 27, 28, 29]);
});

it('shows the next day after midnight once somebody has returned to today', async () => {
  const today = today$.peek();
  await show(1);
  act(() => shown.goToDate(day(10)));
  act(() => today$.set('2026-06-19'));
  expect(daysOf()).toEqual([10]);
  // Removes the date from the address, after which the window follows the clock to the 20th.
  act(() => shown.goToToday());
  expect(daysOf()).toEqual([19]);
  act(() => today$.set('2026-06-20'));
  expect(daysOf()).toEqual([20]);
  act(() => today$.set(today));
});

it('still shows today after a journey to the west', async () => {
  const [today, timeZone] = [today$.peek(), timeZone$.peek()];
  vi.stubEnv('TZ', 'Asia/Dubai');
  today$.set('2026-06-19');
  await show(1);
  expect(daysOf()).toEqual([19]);
  // Midnight of the 19th in Dubai is 13:00 on the 18th in Los Angeles, so a date kept from before
  // the journey would show the 18th.
  vi.stubEnv('TZ', 'America/Los_Angeles');
  act(() => timeZone$.set('America/Los_Angeles'));
  expect(daysOf()).toEqual([19]);
  vi.unstubAllEnvs();
  act(() => today$.set(today));
  act(() => timeZone$.set(timeZone));
});

it('cannot open a day alone where only one is shown', async () => {
  await show(1);
  expect(shown.toggleDay).toBeUndefined();
});
