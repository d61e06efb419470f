/*
 * Tests the setting that decides when patients' credit counts, through two small components that
 * use its hooks. `Choice` toggles the setting, while `Reader` notes in `seen` what the hook
 * returned on every render.
 */
import { onlineManager } from '@tanstack/react-query';
import { screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { useUpdateWalletIncludeCredits, useWalletIncludeCredits } from './useWalletIncludeCredits';

function Choice() {
  const isIncluded = useWalletIncludeCredits('clinic');
  const { mutate } = useUpdateWalletIncludeCredits('clinic');
  return <input type="checkbox" checked={isIncluded === true} onChange={() => mutate(!isIncluded)} />;
}

const seen: (boolean | undefined)[] = [];
function Reader() {
  seen.push(useWalletIncludeCredits('clinic'));
  return seen.at(-1) ? 'included' : null;
}

// The online state is shared by the whole module, so it is restored for the next test.
afterEach(() => onlineManager.setOnline(true));

it('can be changed without a network', async () => {
  const clinic = await openTestClinic();
  // A clinic this old excludes credits by default, so the first click switches the setting on.
  await clinic.db.insertInto('organizations').values({ id: 'clinic', created_at: '2020-01-01' }).execute();
  onlineManager.setOnline(false);
  const user = await clinic.show(<Choice />);
  for (const isIncluded of [true, false]) {
    await user.click(screen.getByRole('checkbox'));
    await clinic.sync();
    expect(await screen.findByRole('checkbox', { checked: isIncluded })).toBeDefined();
    expect(clinic.track).toHaveBeenLastCalledWith('settings:changed_wallet_deposits_in_totals', {
      enabled: isIncluded,
    });
  }
  await clinic.close();
});

it('is undefined until it is read, so that no wrong totals are computed', async () => {
  const clinic = await openTestClinic();
  // Created after the date from which credits are included by default, so the answer is true. A
  // false in `seen` would be a guess made before the row was read.
  await clinic.db.insertInto('organizations').values({ id: 'clinic', created_at: '2026-12-01' }).execute();
  await clinic.show(<Reader />);
  await screen.findByText('included');
  expect(seen).not.toContain(false);
  await clinic.close();
});
