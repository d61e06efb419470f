/*
 * Checks how year and memory decide a device's tier, and that a cellular network lowers the
 * quality.
 */
import { expect, it, vi } from 'vitest';
import { deviceTierOf, resolveImageQuality } from './resolveImageQuality';

/**
 * Hoisted because `vi.mock` is moved above the imports; the mock hands out this same object, so a
 * test can switch networks midway.
 */
const state = vi.hoisted(() => ({ isReachable: true, isCellular: false }));
vi.mock('#/device/network', () => ({ network: { read: async () => state } }));

const GIB = 2 ** 30;

it.each([
  [2022, null, 'high'],
  [2018, 8 * GIB, 'high'],
  [2019, 3 * GIB, 'mid'],
  [2020, 2 * GIB, 'low'],
  [2018, 5 * GIB, 'low'],
  [null, 16 * GIB, 'mid'],
])('calls a device of %s with %s bytes of memory "%s"', (yearClass, memoryBytes, tier) => {
  expect(deviceTierOf({ yearClass, memoryBytes })).toBe(tier);
});

it('asks for smaller pictures where the data are paid for', async () => {
  expect(await resolveImageQuality()).toBe(65);
  state.isCellular = true;
  expect(await resolveImageQuality()).toBe(50);
});
