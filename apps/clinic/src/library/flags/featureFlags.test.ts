import { afterEach, expect, it, vi } from 'vitest';

const load = (localFlags = '') => {
  vi.stubEnv('EXPO_PUBLIC_FLAGS', localFlags);
  vi.resetModules();
  return import('./featureFlags');
};
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

it('takes plain answers of the service, and its own defaults for all others', async () => {
  const flags = await load();
  const answers: Record<string, unknown> = { enable_ai_chat: true, enable_prayer_times: 'variant-b' };
  flags.refreshFeatureFlags({
    isFeatureEnabled: (key) => {
      if (key === 'enable_support_inbox') throw new Error('not loaded');
      return answers[key];
    },
  });
  expect(flags.isAiChatEnabled$.peek()).toBe(true);
  expect(flags.isPrayerTimesEnabled$.peek()).toBe(false);
  expect(flags.isOnboardingMapLocationEnabled$.peek()).toBe(true);
  flags.refreshFeatureFlags({});
  expect(flags.isAiChatEnabled$.peek()).toBe(false);
});

it('lets a build switch flags on where no service does', async () => {
  const flags = await load('enable_prayer_times, enable_custom_wallets');
  expect(
    [flags.isPrayerTimesEnabled$, flags.isCustomWalletsEnabled$, flags.isAiChatEnabled$].map((f) => f.peek()),
  ).toEqual([true, true, false]);
});

it('lets a browser test force the older filters', async () => {
  const { resolveUseLegacyAppointmentFilters } = await load();
  vi.stubGlobal('__E2E_FORCE_LEGACY_APPOINTMENT_FILTERS__', false);
  expect(resolveUseLegacyAppointmentFilters(true)).toBe(true);
  vi.stubGlobal('window', {});
  expect(resolveUseLegacyAppointmentFilters(true)).toBe(false);
});
