/*
 * Runs the wrapper over a faked updater whose answers the tests change through one shared object.
 * The last bundle's id stays stored from one launch to the next, so the order of launches within a
 * test matters.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Launch } from './Updates';

type Found = {
  id: string;
  status: string;
  shouldForceUpdate: boolean;
  message: null;
  updateBundle(): Promise<boolean>;
};
type Settings = { onNotifyAppReady(result: { status: string; crashedBundleId?: string }): void };

const updater = vi.hoisted(() => ({
  bundleId: 'b1',
  report: { status: 'STABLE' } as { status: string; crashedBundleId?: string },
  found: null as Found | null,
}));
vi.mock('./hotUpdater', () => ({
  hotUpdater: {
    init: ({ onNotifyAppReady }: Settings) => onNotifyAppReady(updater.report),
    getBundleId: () => updater.bundleId,
    getDefaultChannel: () => 'play-production',
    checkForUpdate: async () => updater.found,
    resetChannel: async () => false,
  },
}));

const { bundles } = await import('./bundles');

const launch = () => {
  const launches: Launch[] = [];
  // The fake reports within `init`, so the launch is known as soon as `start` returns.
  bundles.start({ baseURL: '', onLaunch: (one) => launches.push(one), onError: () => {} });
  return launches[0]?.status;
};

beforeEach(() => Object.assign(updater, { bundleId: 'b1', report: { status: 'STABLE' } }));

it('tells what became of the bundle that was to run', () => {
  // The first launch finds no stored id, which counts as unchanged.
  expect([launch(), launch()]).toEqual(['UNCHANGED', 'UNCHANGED']);
  updater.bundleId = 'b2';
  // The stored b1 differs from b2 once; that launch stores b2, so the next one sees no change.
  expect([launch(), launch()]).toEqual(['UPDATE_APPLIED', 'UNCHANGED']);
  Object.assign(updater, { bundleId: 'b1', report: { status: 'RECOVERED', crashedBundleId: 'b2' } });
  // The id changed here as well, from b2 to b1, but a recovery takes precedence over an applied
  // update.
  expect(launch()).toBe('RECOVERED');
});

it.each([
  ['ROLLBACK', '00000000-0000-0000-0000-000000000000', true],
  ['ROLLBACK', 'b1', false],
  ['UPDATE', 'b2', false],
])('tells of a found %s to %s whether that is the built-in bundle: %s', async (status, id, isBuiltIn) => {
  updater.found = { id, status, shouldForceUpdate: true, message: null, updateBundle: async () => true };
  expect(await bundles.check('play-production', () => {})).toMatchObject({ id, status, isBuiltIn });
});

it('fails when the channel could not be reset', async () => {
  await expect(bundles.resetChannel()).rejects.toThrow();
});
