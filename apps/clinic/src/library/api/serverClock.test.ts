/*
 * Runs the server clock against a simulated server whose time moves together with the faked
 * timers. `pass` advances both, so a test can compare `serverNow()` with the true `serverTime`,
 * and changing only one of them imitates a wrong device clock or a sleeping device.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { serverLead$, serverNow, timeTellingFetch } from './serverClock';

const NOON = Date.UTC(2026, 2, 1, 12);
let serverTime = 0;

/** The answer comes after half a second, with the time in whole seconds as HTTP writes it. */
const ask = async () => {
  await timeTellingFetch('/trpc');
};
/** Lets time pass, for the server too. */
const pass = (ms: number) => {
  serverTime += ms;
  vi.advanceTimersByTime(ms);
};

beforeEach(() => {
  // The device starts years away from the server, so falling back to its own clock would show.
  vi.useFakeTimers({ toFake: ['Date', 'performance'], now: Date.UTC(2031, 0, 1) });
  serverTime = NOON + 100;
  vi.stubGlobal('fetch', async () => {
    pass(250);
    const date = new Date(serverTime).toUTCString();
    pass(250);
    return new Response('', { headers: { date } });
  });
  serverLead$.set(null);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('follows the server’s time, whatever the device’s clock says or is set to', async () => {
  expect(serverNow()).toBe(Date.now());
  await ask();
  for (const deviceTime of [0, NOON, Date.UTC(2040, 0, 1)]) {
    vi.setSystemTime(deviceTime);
    pass(HOUR_MS);
    expect(serverNow()).toBeGreaterThanOrEqual(serverTime);
    expect(serverNow() - serverTime).toBeLessThan(1_500);
  }
});

it('becomes more precise with each answer', async () => {
  await ask();
  const first = serverNow() - serverTime;
  for (let answers = 0; answers < 5; answers++) {
    pass(1_230);
    await ask();
  }
  // The first answer leaves the estimate 900 ms ahead. The third is stamped 810 ms into its second
  // and cuts that to 440 ms; later, looser answers don't widen it.
  expect(serverNow() - serverTime).toBeLessThan(first);
  expect(serverNow()).toBeGreaterThanOrEqual(serverTime);
});

it('is right again with the first answer after the device has slept', async () => {
  await ask();
  // Only the server's time moves, as if `performance.now()` had stood still. The new bounds don't
  // overlap the old ones and so replace them.
  serverTime += HOUR_MS;
  await ask();
  expect(Math.abs(serverNow() - serverTime)).toBeLessThan(1_500);
});

it('learns nothing from an answer without a time', async () => {
  vi.stubGlobal('fetch', async () => new Response(''));
  await ask();
  expect(serverLead$.peek()).toBeNull();
});
