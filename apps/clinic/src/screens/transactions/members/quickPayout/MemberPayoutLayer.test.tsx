/*
 * Pays a member through the real layer, from typing an amount to the rows in the test database.
 * Each case starts with one treatment of which Rana is owed a share. One case tries too much and
 * then the exact sum; the other shows that a refused right leaves nothing to pay.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { addPaidTreatment } from '#test/addPaidTreatment';
import { openTestClinic } from '#test/openTestClinic';
import { MemberPayoutLayer } from './MemberPayoutLayer';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

/**
 * Shared by all cases, so its calls are cleared before each one; otherwise a call from an earlier
 * case could satisfy the wait below.
 */
const onClose = vi.fn();
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  onClose.mockClear();
  clinic = await openTestClinic();
  await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'clinic' });
  await clinic.insert('user_organization_associations', { id: 'rana', organization_id: 'clinic' });
  await addPaidTreatment(clinic.db, 300, 100);
  // The share of 0.4 applies to the 100 paid, not to the price of 300, as unpaid amounts are
  // excluded: 40 is owed, not 120.
  const shares = { assigned_organization_member_id: 'rana', assigned_organization_member_profit_share: 0.4 };
  await clinic.db.updateTable('treatments').set(shares).execute();
});
afterEach(() => clinic.close());

const layer = (
  <MemberPayoutLayer
    memberId="rana"
    organizationId="clinic"
    defaultCurrency="USD"
    includeUnrealized={false}
    isOpen
    onClose={onClose}
  />
);
const row = () => screen.findByTestId('payable-crown');
const amount = () => screen.getByTestId('quick-payment-amount');
const save = () => screen.getByRole('button', { name: 'حفظ' });
const TOO_MUCH = 'المبلغ المُدخَل أكبر من إجمالي المستحقات المتبقية للمعالجات المعروضة';
/**
 * Reads without a filter on the payee, so a payout to the wrong member would show as well.
 */
const payouts = () =>
  clinic.db
    .selectFrom('transactions')
    .select(['amount', 'payee_organization_association_id as payee'])
    .where('kind', '=', 'paid_by_organization_to_organization_member')
    .execute();

it('pays a member no more than the share, and tracks that without names', async () => {
  const user = await clinic.show(layer);
  expect((await row()).textContent).toMatch(/باقٍ .?40/);
  // One above the 40 owed, the smallest whole amount that must be refused.
  await user.type(amount(), '41');
  await user.click(save());
  await screen.findByText(/^لا يمكن تسديد أكثر من 40 دولار/);
  await user.clear(amount());
  await user.type(amount(), '40');
  await user.click(save());
  // The layer closes only after the payment went through, so the rows are read after this wait.
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await payouts()).toEqual([{ amount: 40, payee: 'rana' }]);
  // The exact object is compared, so a name, id or amount added to the event would fail here.
  expect(clinic.track).toHaveBeenCalledWith('transaction:member_payout_recorded', {
    currency: 'USD',
    crossCurrency: false,
  });
});

it('lets no member pay themselves by the right to take money for own treatments', async () => {
  clinic.refused.add('non_own_transactions.add');
  // This checker grants everything to Rana herself, leaving the refused right above as the one
  // obstacle.
  const rana = { memberId: 'rana', can: () => true } as unknown as PermissionChecker;
  const user = await clinic.show(<PermissionCheckerContext value={rana}>{layer}</PermissionCheckerContext>);
  expect((await row()).textContent).toContain('ليس لديك صلاحية');
  await user.type(amount(), '40');
  await user.click(save());
  // With the only treatment refused, nothing is left to divide the amount among, so even the exact
  // share counts as too much.
  await screen.findByText(TOO_MUCH);
  expect(await payouts()).toEqual([]);
});
