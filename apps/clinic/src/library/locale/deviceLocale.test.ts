/*
 * Checks that local time follows the open clinic, and that day and minute are right when the
 * application wakes. The app state and the local clock are mocked, so a test wakes the phone
 * itself and decides whether a zone has another time. The module under test keeps its zone and its
 * loaded clock between calls, so the order of the steps matters.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { followClinic, minute$, startDeviceLocale, timeZone$, today$ } from './deviceLocale';
import { isClinicElsewhere$ } from './isClinicElsewhere';

/**
 * Calls of vi.mock run before the imports; vi.hoisted makes the object early enough for them.
 */
const phone = vi.hoisted(() => ({ wake: (_state: string) => {} }));
vi.mock('#/device/appState', () => ({
  appState: {
    // In the background the interval of startDeviceLocale does nothing, which leaves the waking as
    // the cause of a change.
    current: () => 'background',
    subscribe: (listener: typeof phone.wake) => {
      phone.wake = listener;
    },
  },
}));

const clock = vi.hoisted(() => ({ hasOtherTime: vi.fn(), moveLocalTime: vi.fn(), load: vi.fn() }));
vi.mock('#/device/localTime', () => ({
  correctLocalTime: () => {},
  loadLocalClock: async () => {
    clock.load();
    return clock;
  },
}));

it('shows the time of the open clinic where the device has another one', async () => {
  const home = Intl.DateTimeFormat().resolvedOptions().timeZone;
  const state = () => [timeZone$.peek(), isClinicElsewhere$.peek()];
  await followClinic(home);
  // Has to come before another zone is followed, since that loads the clock.
  expect(clock.load).not.toHaveBeenCalled();

  // Another name with the same time: the device's zone stays, and the clinic doesn't count as
  // elsewhere.
  clock.hasOtherTime.mockReturnValue(false);
  await followClinic('Asia/Riyadh');
  expect(state()).toEqual([home, false]);

  clock.hasOtherTime.mockReturnValue(true);
  // Two zones in a row show that local time also moves from one foreign zone to the next.
  for (const zone of ['Asia/Damascus', 'Africa/Cairo']) {
    await followClinic(zone);
    expect(state()).toEqual([zone, true]);
    expect(clock.moveLocalTime).toHaveBeenLastCalledWith(zone, home);
  }
  await followClinic(null);
  expect(state()).toEqual([home, false]);
  expect(clock.moveLocalTime).toHaveBeenLastCalledWith(null, home);
});

it('knows day and time as soon as the application is in sight again, whatever its timers slept through', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 28, 18, 30) });
  onTestFinished(() => void vi.useRealTimers());
  startDeviceLocale();
  phone.wake('active');
  // Moves the clock without firing timers, as sleep does. The 20 seconds are cut off in the
  // expected minute.
  vi.setSystemTime(new Date(2026, 11, 29, 8, 10, 20));
  phone.wake('active');
  expect([today$.peek(), minute$.peek()]).toEqual(['2026-12-29', new Date(2026, 11, 29, 8, 10).getTime()]);
});
