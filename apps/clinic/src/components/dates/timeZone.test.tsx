/*
 * Renders one fixed instant through the locale formatters and a time picker, then moves the
 * process from zone to zone and checks that both follow. Setting TZ stands in for a device that
 * travels; one second on the fake clock is then enough for the new zone to reach the rendered
 * text. In each new zone the plain-date helpers must agree with the screen in both directions, so
 * a time typed there leads back to the same instant.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startDeviceLocale, timeZone$ } from '#/library/locale/deviceLocale';
import { LocaleProvider, useLocale } from '#/library/locale/LocaleProvider';
import { isoToPlainDateTime, isoToPlainTime, plainDateTimeToISO, Temporal } from '#/utils/plainDates';
import { PlainTimePicker } from './pickers';

/**
 * Read before a test changes TZ, so that afterEach can put the real zone back.
 */
const home = Intl.DateTimeFormat().resolvedOptions().timeZone;

beforeEach(() => {
  // Must come before startDeviceLocale runs, so that advancing the clock by hand moves its timers
  // too.
  vi.useFakeTimers();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  process.env.TZ = home;
});

/**
 * 12:30 UTC is 16:30 in Dubai (+4), 15:30 in Damascus (+3) and 02:30 in Honolulu (-10), all on the
 * same date.
 */
const START = '2026-12-22T12:30:00.000Z';

function Appointment() {
  const { hourMinuteFormatter, chipDateFormatterOf } = useLocale();
  const formatters = [hourMinuteFormatter, chipDateFormatterOf({ withTime: true })];
  return (
    <>
      <p role="status">{formatters.map((formatter) => formatter.format(new Date(START))).join(' ')}</p>
      <PlainTimePicker value={isoToPlainTime(START)} onChange={() => {}} testID="time" />
    </>
  );
}

const travelTo = (zone: string) => {
  process.env.TZ = zone;
  // Confirms that Intl has picked up the new TZ; otherwise a later mismatch would be blamed on the
  // components.
  expect(Intl.DateTimeFormat().resolvedOptions().timeZone).toBe(zone);
};

it('shows times in the zone that the device has come to, as they are typed there', () => {
  travelTo('Asia/Dubai');
  startDeviceLocale();
  act(() => timeZone$.set('Asia/Dubai'));
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn-hc-h23" hourCycle="h23">
      <Appointment />
    </LocaleProvider>,
  );
  const shown = () => [screen.getByRole('status').textContent, (screen.getByTestId('time') as HTMLInputElement).value];
  const inDubai = shown();
  // The status line starts with the hour-minute text and ends with the time of the date chip, so
  // the pattern checks both formatters at once.
  expect(inDubai).toEqual([expect.stringMatching(/^16:30 .*16:30$/), '16:30']);

  for (const [zone, time] of [
    ['Asia/Damascus', '15:30'],
    ['Pacific/Honolulu', '02:30'],
  ] as const) {
    travelTo(zone);
    act(() => vi.advanceTimersByTime(1_000));
    expect(shown()).toEqual([expect.stringMatching(new RegExp(`^${time} .*${time}$`)), time]);
    expect(plainDateTimeToISO(Temporal.PlainDateTime.from(`2026-12-22T${time}`))).toBe(START);
    expect(isoToPlainDateTime(START)?.toPlainTime().toString()).toBe(`${time}:00`);
  }

  // Going back to the first zone must give exactly the first output, so nothing from the zones in
  // between may linger.
  travelTo('Asia/Dubai');
  act(() => vi.advanceTimersByTime(1_000));
  expect(shown()).toEqual(inDubai);
});
