/*
 * Checks how `webOta` turns loose input into what the worker and callers get: a feature flag into
 * a cohort or null, an answer into a boolean or null, a channel into a script URL.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { checkForUpdatesNow, sendOtaConfig, serviceWorkerUrl, webOta } from './webOta';

/**
 * Hoisted because the mock factory below, which also moves above the imports, refers to it.
 */
const getFeatureFlag = vi.hoisted(() => vi.fn<() => unknown>());
vi.mock('#/library/analytics/getAnalyticsClient', () => ({ getAnalyticsClient: async () => ({ getFeatureFlag }) }));

afterEach(() => void vi.restoreAllMocks());

it.each([
  ['  Early-Birds ', 'early-birds'],
  ['5000', '5000'],
  ['a'.repeat(64), 'a'.repeat(64)],
  ['a'.repeat(65), null],
  ['early_birds', null],
  ['', null],
  [true, null],
  [new Error('No answer'), null],
])('sends the cohort %s as %s', async (flag, cohort) => {
  // A flag that can't be read still leads to a message, with the cohort null.
  getFeatureFlag.mockImplementation(() => {
    if (flag instanceof Error) throw flag;
    return flag;
  });
  const setCohort = vi.spyOn(webOta, 'setCohort');
  await sendOtaConfig();
  expect(setCohort).toHaveBeenCalledExactlyOnceWith(cohort);
});

// An answer without `ok` counts as reaching the server; null stays null, since no worker answered.
it.each([
  [null, null],
  [{ ok: false }, false],
  [{ ok: true }, true],
  [{}, true],
])('takes the answer %j to a check for %s', async (answer, expected) => {
  vi.spyOn(webOta, 'checkNow').mockResolvedValue(answer);
  expect(await checkForUpdatesNow()).toBe(expected);
});

it("means production's worker where no channel is chosen", () => {
  expect([serviceWorkerUrl(), serviceWorkerUrl(''), serviceWorkerUrl('beta')]).toEqual([
    '/sw.js',
    '/sw.js',
    '/sw.js?channel=beta',
  ]);
});
