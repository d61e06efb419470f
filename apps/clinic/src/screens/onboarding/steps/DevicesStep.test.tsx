/*
 * Renders the devices step in a test clinic on a faked iPhone and follows the install offer until
 * it vanishes. Setting `wasJustInstalled$` stands in for the real installation, after which the
 * note speaks of one optional thing instead of two.
 */
import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { identity } from '#/device/identity';
import { wasJustInstalled$ } from '#/library/installOffer/deferredInstallPrompt';
import { AppTRPCProvider } from '#/library/signedIn/AppTRPCProvider';
import { openTestClinic } from '#test/openTestClinic';
import { DevicesStep } from './DevicesStep';

// Hoisted above the imports, so that modules which read this variable while they load already find
// it.
vi.hoisted(() => vi.stubEnv('EXPO_PUBLIC_IOS_TESTFLIGHT_URL', 'https://testflight.example/join'));
vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');

it('offers to install the application until it is installed, and always to link another device', async () => {
  identity.device.os = 'iOS';
  const clinic = await openTestClinic();
  await clinic.show(
    <AppTRPCProvider>
      <DevicesStep />
    </AppTRPCProvider>,
  );
  await screen.findByText('تثبيت التطبيق (نسخة تجريبية)');
  screen.getByText('كلاهما اختياري.');
  act(() => wasJustInstalled$.set(true));
  screen.getByText('اختياري.');
  expect(screen.queryByTestId('onboarding-install')).toBeNull();
  // Without a camera, the other device scans.
  await screen.findByRole('button', { name: 'ربط هاتف' });
  await clinic.close();
});
