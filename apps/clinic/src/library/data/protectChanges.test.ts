/*
 * Checks the 30 days that `protectChanges` leaves between two requests, with a faked date.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { protectChanges } from './protectChanges';

const protectDatabases = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('#/device/database', () => ({ protectDatabases }));

afterEach(() => void vi.useRealTimers());

it('asks for persistent storage again only long after a refusal', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01') });
  await protectChanges();
  vi.setSystemTime(new Date('2026-03-20'));
  await protectChanges();
  // Only 19 days have passed since the first request.
  expect(protectDatabases).toHaveBeenCalledTimes(1);
  vi.setSystemTime(new Date('2026-04-02'));
  await protectChanges();
  // Now it is 32 days, which is more than 30.
  expect(protectDatabases).toHaveBeenCalledTimes(2);
});
