/*
 * Shows the labels from `useWalletLabel` in a test clinic that has a name for the dollar wallet
 * but none for the euro one, and compares the joined text.
 */
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { isCustomWalletsEnabled$ } from '#/library/flags/featureFlags';
import { openTestClinic } from '#test/openTestClinic';
import { useWalletLabel } from './useWalletLabel';

function Labels() {
  const { defaultWalletLabel, customWalletLabel } = useWalletLabel();
  const box = customWalletLabel({ name: 'صندوق اليورو', currency: 'EUR' });
  return <p>{[defaultWalletLabel('USD'), defaultWalletLabel('EUR'), box].join(' | ')}</p>;
}

// The flag changes the unnamed euro wallet's label, while labels with a name stay the same.
it.each([
  [true, 'الدرج (دولار) | المحفظة الافتراضية (يورو) | صندوق اليورو (يورو)'],
  [false, 'الدرج (دولار) | محفظة يورو | صندوق اليورو (يورو)'],
])('labels wallets, with custom wallets enabled: %s', async (isEnabled, expected) => {
  isCustomWalletsEnabled$.set(isEnabled);
  const clinic = await openTestClinic();
  // The spaces around the name are absent from the expected label.
  const row = { id: 'name', organization_id: 'clinic', currency: 'USD', name: ' الدرج ' };
  await clinic.db.insertInto('default_wallet_names').values(row).execute();
  await clinic.show(<Labels />);
  expect(await screen.findByText(expected)).toBeDefined();
  await clinic.close();
});
