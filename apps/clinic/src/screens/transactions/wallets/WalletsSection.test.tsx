/*
 * Runs the wallets section against a test clinic with a real database, from the rows of
 * transactions to the text on screen. Each test starts with three wallets: the default ones for
 * USD and EUR and a custom USD one called `box`. Rights, flags and sync status are set before the
 * section is shown, and changes made later are followed by `clinic.sync()`. The tests cover the
 * menu's entries, a failed change, remembered and live totals, the converted sum, the first sync
 * and a form left open.
 */
import { screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { toasts$ } from '#/components/toast';
import {
  isCrossCurrencyWalletTransfersEnabled$,
  isCustomWalletsEnabled$,
  isTransactionTotalsEnabled$,
} from '#/library/flags/featureFlags';
import { openTestClinic } from '#test/openTestClinic';
import { WalletsSection } from './WalletsSection';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  isCustomWalletsEnabled$.set(true);
  // With transfers across currencies off, a wallet offers a transfer only if another one holds the
  // same currency.
  isCrossCurrencyWalletTransfersEnabled$.set(false);
  clinic = await openTestClinic();
  const ofClinic = { organization_id: 'clinic' };
  // Shared by the three payments below, so that they differ only in amount, currency and wallet.
  const payment = { ...ofClinic, kind: 'paid_by_patient_to_organization', paid_at: '2026-03-01' };
  await clinic.insert('organizations', { id: 'clinic', created_at: '2020-01-01' });
  await clinic.insert('wallets', { id: 'box', ...ofClinic, name: 'الخزنة', currency: 'USD' });
  // Gives 150 in the default USD wallet, 70 in `box` and 30 in the default EUR wallet. A payment
  // without `wallet_id` counts for the default wallet of its currency.
  await clinic.insert(
    'transactions',
    { id: 'a', ...payment, amount: 150, currency: 'USD' },
    { id: 'b', ...payment, amount: 70, currency: 'USD', wallet_id: 'box' },
    { id: 'c', ...payment, amount: 30, currency: 'EUR' },
  );
});
// A new clinic is opened before each test, so nothing written in one reaches the next.
afterEach(() => clinic.close());

/**
 * The Suspense catches whatever in the section is still loading; the tests therefore wait with
 * `findBy` or `waitFor`.
 */
const show = () =>
  clinic.show(
    <Suspense>
      <WalletsSection />
    </Suspense>,
  );

/**
 * The labels in the order in which the menu draws them, on which the comparison below depends.
 */
const [CORRECT, RENAME, CREDITS, TRANSFER] = [
  'تصحيح',
  'إعادة تسمية',
  'احتساب إيداعات الرصيد من المرضى',
  'تحويل من هذه المحفظة',
];

// Wallet, refused rights separated by spaces, and the entries that remain. Refusing only the
// deposit leaves correction in place, while refusing withdrawal as well removes it. `wallets.edit`
// governs renaming, and `organization_settings.edit` the counting of credits.
it.each<[string, string, string[]]>([
  ['USD', '', [CORRECT, RENAME, CREDITS, TRANSFER]],
  ['box', '', [CORRECT, RENAME, CREDITS, TRANSFER]],
  // No other wallet holds euros.
  ['EUR', '', [CORRECT, RENAME, CREDITS]],
  ['box', 'wallet_balancing.deposit', [CORRECT, RENAME, CREDITS, TRANSFER]],
  ['box', 'wallet_balancing.deposit wallet_balancing.withdraw', [RENAME, CREDITS, TRANSFER]],
  ['box', 'wallets.edit wallet_transfers.add', [CORRECT, CREDITS]],
  ['USD', 'wallets.edit organization_settings.edit', [CORRECT, TRANSFER]],
])('offers for the wallet %s without "%s": %o', async (wallet, refused, expected) => {
  // Refused before the section is shown, so that the first render already goes by it.
  for (const right of refused.split(' ')) clinic.refused.add(right);
  const user = await show();
  await user.click(await screen.findByTestId(`wallet-card-menu-${wallet}`));
  // Compares the whole text of the menu, so an extra, missing or misplaced entry fails the test.
  expect((await screen.findByRole('menu')).textContent).toBe(expected.join(''));
});

it('says so when what the wallets count could not be changed', async () => {
  const user = await show();
  await user.click(await screen.findByTestId('wallet-card-menu-USD'));
  await user.click(await screen.findByText(CREDITS));
  // Dropped only now, with the question already open: the setting could be read until here, and
  // just the write that follows fails.
  await clinic.powersync.execute('DROP VIEW organization_preferences');
  await user.click(await screen.findByRole('button', { name: 'تغيير' }));
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ id: 'not-changed', tone: 'error' }]));
});

/**
 * Looks at the default USD wallet, which holds 150 from payment `a`; the 70 in `box` is on another
 * card.
 */
const showsAmount = (amount: string) =>
  waitFor(() => expect(screen.getByTestId('wallet-card-USD').textContent).toContain(amount));

it('shows the remembered totals until newer ones are known', async () => {
  // 99 differs from the 150 that the payments add up to, so the test can tell which of the two is
  // shown.
  const sums = { totalRows: [{ wallet_id: null, currency: 'USD', total: 99, missing_count: 0 }], unknownKindRows: [] };
  await clinic.insert('known_wallet_totals', { id: 'clinic', includes_credits: 0, sums: JSON.stringify(sums) });
  // Without this view no newer totals can be calculated, so the 99 can come only from the
  // remembered row.
  await clinic.powersync.execute('DROP VIEW transactions');
  await show();
  await showsAmount('99');
});

it('follows changes, and remembers what it shows', async () => {
  await show();
  await showsAmount('150');
  // `a` is the only payment in the default USD wallet, so the card goes from 150 to 200.
  await clinic.db.updateTable('transactions').set({ amount: 200 }).where('id', '=', 'a').execute();
  await clinic.sync();
  await showsAmount('200');
  // The totals are saved apart from being drawn, so the stored row is polled until it holds the
  // new amount.
  await waitFor(async () => {
    const [known] = await clinic.db.selectFrom('known_wallet_totals').select('sums').execute();
    expect(known?.sums).toContain('200');
  });
});

it('says that the sum of all wallets is converted only where it is', async () => {
  isTransactionTotalsEnabled$.set(true);
  await show();
  // A function, so that each try of `waitFor` reads the card anew; `getByTestId` throws until the
  // card is there, which counts as a failed try.
  const textOfAll = () => screen.getByTestId('all-wallets-card').textContent;
  await waitFor(() => expect(textOfAll()).toContain('محوّل إلى العملة المختارة'));
  // Leaves the two USD wallets: still enough cards for the sum to be shown, but nothing to
  // convert.
  await clinic.db.deleteFrom('transactions').where('currency', '=', 'EUR').execute();
  await clinic.sync();
  await waitFor(() => expect(textOfAll()).not.toContain('محوّل'));
  // Put back here because `beforeEach` sets the other two flags but not this one.
  isTransactionTotalsEnabled$.set(false);
});

it('shows no totals during the first sync of a device', async () => {
  clinic.currentStatus.isFirstSyncCompleted = false;
  await show();
  // Waiting for the notice first makes the next check meaningful: otherwise the card could be
  // absent just because nothing was drawn yet.
  await screen.findByText(/نُحضّر بيانات المحافظ/);
  expect(screen.queryByTestId('wallet-card-USD')).toBeNull();
});

it('keeps a form that is open when a colleague changes what the wallets count', async () => {
  const user = await show();
  // The line above the cards that says credits are left out; it tells which setting the section
  // has received.
  const isWithoutCredits = () => screen.queryByText('لا يشمل إيداعات الرصيد من المرضى') !== null;
  await user.click(await screen.findByTestId('wallet-card-menu-USD'));
  await user.click(await screen.findByRole('menuitem', { name: CORRECT }));
  await user.type(await screen.findByTestId('balance-wallet-note'), 'جرد الصندوق');
  expect(isWithoutCredits()).toBe(true);
  const preferences = { id: 'preferences', organization_id: 'clinic', wallet_include_credits: 1 };
  // Stands for the colleague's change: the row is written directly, not through the menu.
  await clinic.insert('organization_preferences', preferences);
  await clinic.sync();
  // Once the line is gone, the new setting has reached the section, and only then is it worth
  // checking the form.
  await waitFor(() => expect(isWithoutCredits()).toBe(false));
  await showsAmount('150');
  // The typed note would be lost if the form had been mounted anew while the amounts were read
  // again.
  expect(screen.getByTestId<HTMLTextAreaElement>('balance-wallet-note').value).toBe('جرد الصندوق');
});
