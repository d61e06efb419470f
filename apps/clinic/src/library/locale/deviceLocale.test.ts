import { expect, it, onTestFinished, vi } from 'vitest';
import { minute$, startDeviceLocale, today$ } from './deviceLocale';

const phone = vi.hoisted(() => ({ wake: (_state: string) => {} }));
vi.mock('#/device/appState', () => ({
  appState: {
    current: () => 'background',
    subscribe: (listener: typeof phone.wake) => {
      phone.wake = listener;
    },
  },
}));

it('knows day and time as soon as the application is in sight again, whatever its timers slept through', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 28, 18, 30) });
  onTestFinished(() => void vi.useRealTimers());
  startDeviceLocale();
  phone.wake('active');
  vi.setSystemTime(new Date(2026, 11, 29, 8, 10, 20));
  phone.wake('active');
  expect([today$.peek(), minute$.peek()]).toEqual(['2026-12-29', new Date(2026, 11, 29, 8, 10).getTime()]);
});
