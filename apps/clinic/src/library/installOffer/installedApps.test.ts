/*
 * Feeds made-up browser answers to the query for installed applications, and once the real
 * manifest, so that a package id that differs between manifest.json and app.json fails here.
 */
import { expect, it } from 'vitest';
import manifest from '../../../public/manifest.json';
import { queryInstalledApps, UNKNOWN_INSTALLED_APPS } from './installedApps';

const asked = (answer: () => Promise<{ platform: string; id?: string }[] | undefined>) =>
  queryInstalledApps({ getInstalledRelatedApps: answer });

it('knows the applications that the manifest names', async () => {
  expect(await asked(async () => manifest.related_applications)).toEqual({ native: 'installed', web: 'installed' });
  expect(await asked(async () => [{ platform: 'play', id: 'another.app' }])).toEqual({
    native: 'not-detected',
    web: 'not-detected',
  });
  // An answer without a list counts as an empty one: nothing is detected, which is not the same as
  // "unknown".
  expect(await asked(async () => undefined)).toEqual({ native: 'not-detected', web: 'not-detected' });
});

it('answers "unknown" where the browser can’t list installed applications', async () => {
  expect(await queryInstalledApps({})).toBe(UNKNOWN_INSTALLED_APPS);
  expect(await asked(() => Promise.reject(new Error('not in a frame')))).toBe(UNKNOWN_INSTALLED_APPS);
});
