/*
 * Checks where flag values come from: the stored answers at load, the service on a refresh, and a
 * global that overrules one flag. Each test loads its own copy of the module over the answers it
 * passes in.
 */
import { afterEach, expect, it, vi } from 'vitest';

const load = (known: Record<string, unknown> = {}) => {
  // The flags read the stored answers while their module is evaluated, so a cached module would
  // keep the values of an earlier test.
  vi.resetModules();
  vi.doMock('./knownFlags', () => ({ knownFlags$: { peek: () => known } }));
  return import('./featureFlags');
};
afterEach(() => vi.unstubAllGlobals());

it('takes plain answers of the service, and its own defaults for all others', async () => {
  const flags = await load();
  const answers: Record<string, unknown> = { enable_ai_chat: true, enable_prayer_times: 'variant-b' };
  flags.refreshFeatureFlags({
    getFeatureFlag: (key) => {
      // The throw must not end the refresh: the flags checked below come after this one in the
      // list.
      if (key === 'enable_support_inbox') throw new Error('not loaded');
      return answers[key];
    },
  });
  expect(flags.isAiChatEnabled$.peek()).toBe(true);
  expect(flags.isPrayerTimesEnabled$.peek()).toBe(false);
  expect(flags.isOnboardingMapLocationEnabled$.peek()).toBe(true);
  // A client without the method answers nothing, so chat falls from true back to its fallback,
  // false.
  flags.refreshFeatureFlags({});
  expect(flags.isAiChatEnabled$.peek()).toBe(false);
});

it('starts with the last answers, also without a network', async () => {
  const flags = await load({ enable_ai_chat: true, onboarding_map_location: false, enable_prayer_times: 'variant-b' });
  expect(
    [flags.isAiChatEnabled$, flags.isOnboardingMapLocationEnabled$, flags.isPrayerTimesEnabled$].map((f) => f.peek()),
  ).toEqual([true, false, false]);
});

it('lets a browser test force the older filters', async () => {
  const { resolveUseLegacyAppointmentFilters } = await load();
  vi.stubGlobal('__E2E_FORCE_LEGACY_APPOINTMENT_FILTERS__', false);
  expect(resolveUseLegacyAppointmentFilters(true)).toBe(true);
  vi.stubGlobal('window', {});
  expect(resolveUseLegacyAppointmentFilters(true)).toBe(false);
});
