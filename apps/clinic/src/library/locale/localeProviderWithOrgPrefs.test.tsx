/*
 * Opens a test clinic whose row names Egypt as country but Berlin as time zone, and expects local
 * time to follow the country. The device's clock module is replaced, so no real clock is moved.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { followClinic, timeZone$ } from './deviceLocale';
import { LocaleProviderWithOrgPrefs } from './LocaleProviderWithOrgPrefs';

vi.mock('#/device/localTime', () => ({
  correctLocalTime: () => {},
  loadLocalClock: async () => ({ hasOtherTime: () => true, moveLocalTime: () => {} }),
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  // `timeZone$` belongs to the module and outlives the rendered screen, so the clinic's zone is
  // let go here.
  await followClinic(null);
});

it('goes by the clocks of the clinic, not by those of the computer abroad on which it was opened', async () => {
  await clinic.insert('organizations', { id: 'clinic', country: 'EG', timezone: 'Europe/Berlin' });
  await clinic.show(
    <LocaleProviderWithOrgPrefs fallback={null}>
      <span data-testid="screen" />
    </LocaleProviderWithOrgPrefs>,
  );
  // The zone is set asynchronously, after the first render.
  await waitFor(() => expect(timeZone$.peek()).toBe('Africa/Cairo'));
  expect(screen.getByTestId('screen')).toBeTruthy();
});
