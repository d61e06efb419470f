/*
 * Renders the hook's answer next to `WalletTotalsKeeper` in a test clinic, once for each pair of
 * role and refused ability. A case checks both the word on the screen and the rows that remain in
 * `known_wallet_totals`, so that hiding the wallets and forgetting their totals stay in step.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import { useShouldShowWallets } from './useShouldShowWallets';
import WalletTotalsKeeper from './WalletTotalsKeeper';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The row of the former clinic has to go in every case, that of the current one only when the
  // wallets are hidden.
  await clinic.insert('known_wallet_totals', { id: 'clinic', sums: '{}' }, { id: 'former clinic', sums: '{}' });
});
afterEach(() => clinic.close());

const Answer = () => (useShouldShowWallets() ? 'shown' : 'hidden');

it.each([
  ['owner', '', true],
  ['assistant', '', true],
  ['assistant', 'own_transactions.read', true],
  ['doctor', 'own_transactions.read', false],
  ['owner', 'insights.view', false],
  ['owner', 'non_own_transactions.read', false],
  ['owner', 'org_expenses.read', false],
  ['owner', 'own_org_expenses.read', false],
  ['owner', 'non_own_org_expenses.read', false],
  ['owner', 'wallet_balancing.read', false],
  ['owner', 'wallet_transfers.read', false],
])('shows the wallets to the %s without "%s": %s, and remembers their totals for nobody else', async (...given) => {
  const [role, refused, isShown] = given;
  // Refused before the render, so that the first answer already takes it into account.
  if (refused) clinic.refused.add(refused);
  await clinic.show(
    <PermissionCheckerContext value={{ roles: [role] } as unknown as PermissionChecker}>
      <Answer />
      <WalletTotalsKeeper />
    </PermissionCheckerContext>,
  );
  expect(screen.getByText(isShown ? 'shown' : 'hidden')).toBeDefined();
  // Polled, since the rows may be deleted some time after the render.
  await waitFor(async () =>
    expect(await clinic.db.selectFrom('known_wallet_totals').select('id').execute()).toEqual(
      isShown ? [{ id: 'clinic' }] : [],
    ),
  );
});
