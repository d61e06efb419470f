import { afterEach, expect, it, vi } from 'vitest';
import { exclusiveEndOfLocalDate } from './exclusiveEndOfLocalDate';

afterEach(() => vi.unstubAllEnvs());

it.each([
  ['Asia/Damascus', '2025-03-01T21:00:00.000Z', '2025-03-02T21:00:00.000Z'],
  // Clocks skip the first hour of the next day, which is an hour shorter.
  ['Africa/Cairo', '2027-04-28T22:00:00.000Z', '2027-04-29T22:00:00.000Z'],
  ['Africa/Cairo', '2027-04-29T22:00:00.000Z', '2027-04-30T21:00:00.000Z'],
  ['Africa/Cairo', '2027-10-27T21:00:00.000Z', '2027-10-28T22:00:00.000Z'],
])('in %s the day that begins at %s ends at %s', (zone, begin, end) => {
  vi.stubEnv('TZ', zone);
  expect(exclusiveEndOfLocalDate(begin)).toBe(end);
});
