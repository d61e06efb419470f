/*
 * Starts the update checks over unusable stored values and a cohort that can't be read, and
 * expects the first check to end normally with no update found.
 */
import { expect, it, vi } from 'vitest';

vi.mock('#/library/api/trpc', () => ({
  trpc: { appUpdates: { policy: { query: async () => Promise.reject(new Error('No network')) } } },
}));
vi.mock('#/library/analytics/getAnalyticsClient', () => ({
  getAnalyticsClient: async () => ({ reloadFeatureFlagsAsync: async () => {}, getFeatureFlag: () => 'beta' }),
}));

const NAMES = [
  'hotUpdaterChannel',
  'hotUpdaterDeviceNumericCohort',
  'updatePolicy',
  'updateSource',
  'apkDownloadState',
  'lastForcedRollback',
];

/** This runs at every start: what another version left behind must never keep people out of their clinic. */
it.each(['null', '5', '"text"', '{}', '[]', '{"policy":'])('starts and checks where %s is stored', async (stored) => {
  // Stored values are read when the modules load. Each case therefore needs fresh modules, and
  // storage must be filled before `startChecks` and the others are imported.
  vi.resetModules();
  const fake = await import('./fixtures/fakeUpdates');
  // `vi.doMock` isn't hoisted, so it can hand the modules the very fake that this test changes
  // below.
  vi.doMock('#/device/updates', () => fake);
  const { deviceStorage } = await import('#/library/storage/persisted');
  for (const name of NAMES) deviceStorage.set(name, stored);
  fake.phone.files = new Map([['quorvelane-v1-universal.apk', new Uint8Array(1)]]);
  const cohort = vi.spyOn(fake.updates.bundles, 'cohort').mockImplementation(() => {
    throw new Error('Invalid cohort');
  });
  const { startUpdateChecks } = await import('./startChecks');
  const { authenticatedAppReady$ } = await import('#/library/startup/authenticatedAppReady');
  const { updateState$ } = await import('../updateState');
  const { apkDownloadState$, downloadApk } = await import('./apkDownload');
  const { resolveChannel } = await import('./channels');
  // Proves that the stored text really arrives: `5` is valid JSON and comes through as a number.
  if (stored === '5') expect(apkDownloadState$.peek()).toBe(5);
  expect(resolveChannel()).toBe('standalone-production');
  startUpdateChecks();
  authenticatedAppReady$.set(true);
  await vi.waitFor(() => expect(updateState$.peek().state).toBe('check_for_updates_done'));
  expect(cohort).toHaveBeenCalled();
  // One byte is announced and none arrives. Reaching the size check shows that the damaged
  // download state didn't stop the download earlier.
  const request = { versionCode: 2, version: '2', abi: '', downloadUrl: '', sha256: '', sizeBytes: 1 };
  await expect(downloadApk(request)).rejects.toThrow('APK size mismatch: expected 1, got 0');
});
