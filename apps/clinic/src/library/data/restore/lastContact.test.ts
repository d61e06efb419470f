/*
 * Drives `followContact` with a fake clock and a listener called by hand, and reads the last
 * contact in minutes since noon.
 */
import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { serverLead$ } from '#/library/api/serverClock';
import { followContact, lastContact$ } from './lastContact';

const NOON = Date.parse('2026-03-09T12:00:00Z');
const database = { registerListener: vi.fn() };
let stop = () => {};
beforeEach(() => {
  vi.useFakeTimers({ now: NOON, toFake: ['Date', 'setInterval', 'clearInterval'] });
  serverLead$.set(null);
  database.registerListener.mockReturnValue(() => {});
  stop = followContact(database, 'rana');
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

const setConnected = (connected: boolean) => database.registerListener.mock.lastCall?.[0].statusChanged({ connected });
const minutesSeen = () => (lastContact$('rana').peek() - NOON) / MINUTE_MS;

it('knows until when the server was there, also when nobody saved anything, and not by a dead connection', () => {
  setConnected(true);
  // The timer looks at full minutes only; the last half minute is noted when the connection ends.
  vi.advanceTimersByTime(30.5 * MINUTE_MS);
  setConnected(false);
  expect(minutesSeen()).toBe(30.5);
  vi.advanceTimersByTime(HOUR_MS);
  expect(minutesSeen()).toBe(30.5);

  setConnected(true);
  // Noted at once on connecting: 30.5 minutes plus the hour without a connection.
  expect(minutesSeen()).toBe(90.5);
  // The device sleeps.
  vi.setSystemTime(NOON + 5 * HOUR_MS);
  // This tick comes more than two minutes after the last look, so the connection counts as dead
  // and the time stays.
  vi.advanceTimersByTime(MINUTE_MS);
  setConnected(false);
  expect(minutesSeen()).toBe(90.5);
});
