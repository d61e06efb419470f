/*
 * Drives the wallet transfer and wallet correction layers as a user would, typing into their
 * fields and then looking at the shown amounts or the stored transactions. Each test gets a fresh
 * clinic in `clinic`, which `beforeEach` opens and `afterEach` closes, and inserts the rates,
 * wallets or transactions it needs before or while the layer is shown.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isCrossCurrencyWalletTransfersEnabled$ } from '#/library/flags/featureFlags';
import { EnabledCurrenciesProvider } from '#/library/locale/clinicCurrencies';
import { openTestClinic } from '#test/openTestClinic';
import { BalanceWalletLayer } from './walletCorrections/BalanceWalletLayer';
import { WalletTransferLayer } from './walletTransfers/WalletTransferLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
type User = Awaited<ReturnType<typeof clinic.show>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const field = (testID: string) => screen.getByTestId<HTMLInputElement>(testID);
const enter = async (user: User, testID: string, text: string) => {
  await user.clear(field(testID));
  await user.type(field(testID), text);
};
/**
 * The second ordering by kind keeps the result stable when both rows of a transfer have the same
 * creation time.
 */
const readRows = () =>
  clinic.db
    .selectFrom('transactions')
    .select(['kind', 'amount', 'currency'])
    .orderBy('created_at')
    .orderBy('kind')
    .execute();

it('records a transfer into another currency with the amount that really arrived', async () => {
  isCrossCurrencyWalletTransfersEnabled$.set(true);
  const rate = { id: 'rate', one_of_currency: 'USD', equals_x_of_currency: 'EUR', buy_rate: 0.9 };
  await clinic.insert('currency_rates', { ...rate, timestamp: '2026-01-01T00:00:00.000Z' });
  const onClose = vi.fn();
  const user = await clinic.show(
    <EnabledCurrenciesProvider value={['USD', 'EUR', 'AED']}>
      <WalletTransferLayer isOpen onClose={onClose} from={{ walletId: null, currency: 'USD' }} />
    </EnabledCurrenciesProvider>,
  );
  // The field takes a sum: 50*2 counts as 100, which at a rate of 0.9 gives the 90 expected below.
  await enter(user, 'wallet-transfer-amount', '50*2');
  // No target wallet is chosen yet, so submitting must only show the alert.
  await user.click(screen.getByTestId('wallet-transfer-submit'));
  expect((await screen.findByRole('alert')).textContent).toBe('اختر المحفظة');

  const choose = async (keys: string) => {
    await user.click(screen.getByTestId('wallet-transfer-to'));
    await screen.findByRole('listbox');
    await user.keyboard(keys);
  };
  const expectReceived = (shown: string) => waitFor(() => expect(field('wallet-transfer-toAmount').value).toBe(shown));
  await choose('{Enter}');
  await expectReceived('90');
  // The rate dates from the start of 2026. A transfer in 2020 has no rate to use, so the received
  // amount is emptied; a day after the rate brings back 100 * 0.9 = 90.
  for (const [day, received] of [
    ['1/1/2020', ''],
    ['5/1/2026', '90'],
  ] as const) {
    await enter(user, 'wallet-transfer-date', day);
    await user.tab();
    await expectReceived(received);
  }
  await enter(user, 'wallet-transfer-toAmount', '89');
  // 89 euros are not 89 dirhams, for which there is no rate.
  await choose('{ArrowDown}{Enter}');
  await expectReceived('');
  // Returning to euros reckons 90 afresh; the 89 typed earlier is not restored.
  await choose('{ArrowUp}{Enter}');
  await expectReceived('90');
  await enter(user, 'wallet-transfer-toAmount', '89');
  // Typing what arrived must not change what was sent: 89 may arrive although the rate says 90,
  // and both amounts are stored as they stand.
  expect(field('wallet-transfer-amount').value).toBe('100');
  await user.click(screen.getByTestId('wallet-transfer-submit'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await readRows()).toEqual([
    { kind: 'transferred_into_wallet', amount: 89, currency: 'EUR' },
    { kind: 'transferred_out_of_wallet', amount: 100, currency: 'USD' },
  ]);
});

it('takes a wallet whose name is typed before the wallets are read', async () => {
  await clinic.insert('wallets', { id: 'safe', organization_id: 'clinic', name: 'الخزنة', currency: 'USD' });
  let letRead = () => {};
  // Holds the database's write lock until `letRead` is called, so that the name can be typed while
  // the wallets are still unread. The promise is not awaited, because it would not end before that
  // call.
  void clinic.powersync.writeLock(
    () =>
      new Promise<void>((resolve) => {
        letRead = resolve;
      }),
  );
  const user = await clinic.show(
    <WalletTransferLayer isOpen onClose={vi.fn()} from={{ walletId: null, currency: 'USD' }} />,
  );
  act(() => screen.getByTestId('wallet-transfer-to').focus());
  // The typed text is only part of the wallet's name, and Enter comes before there is any option
  // to take. The choice has to be kept and applied once the wallets are read.
  await user.keyboard('خزنة{Enter}');
  letRead();
  await waitFor(() => expect(screen.getByTestId('wallet-transfer-to').textContent).toContain('الخزنة'));
});

// At 0.9, 100 dollars make 90 euros. An arrived amount of 90, or of 89.15, which is close to it,
// is treated as reckoned, so halving the sent amount gives 50 * 0.9 = 45. An amount of 86 is too
// far off, is taken as counted by hand and stays.
it.each([
  ['follows where it was reckoned', 90, '45', true],
  ['follows where it was reckoned at a rate that is gone since', 89.15, '45', true],
  ['stays where somebody counted it', 86, '86', false],
])('corrects what a transfer has sent: what arrived %s', async (_, arrived, received, isReckoned) => {
  const rate = { id: 'rate', one_of_currency: 'USD', equals_x_of_currency: 'EUR', buy_rate: 0.9 };
  await clinic.insert('currency_rates', { ...rate, timestamp: '2026-01-01T00:00:00.000Z' });
  const editing = {
    transferGroupId: 'transfer',
    from: { walletId: null, currency: 'USD', amount: 100 },
    to: { walletId: null, currency: 'EUR', amount: arrived },
    paidAt: '2026-01-05T09:00:00.000Z',
    note: null,
  };
  const user = await clinic.show(
    <EnabledCurrenciesProvider value={['USD', 'EUR']}>
      <WalletTransferLayer isOpen onClose={vi.fn()} editing={editing} />
    </EnabledCurrenciesProvider>,
  );
  await enter(user, 'wallet-transfer-amount', '50');
  await waitFor(() => expect(field('wallet-transfer-toAmount').value).toBe(received));
  // The rate is shown only if the received amount follows from it.
  expect(screen.queryByTestId('wallet-transfer-rate') !== null).toBe(isReckoned);
});

it('leaves what arrived by a transfer as it is when only the day of the transfer is corrected', async () => {
  const rate = { one_of_currency: 'USD', equals_x_of_currency: 'EUR' };
  await clinic.insert(
    'currency_rates',
    { ...rate, id: 'early', buy_rate: 0.9, timestamp: '2026-01-01T00:00:00.000Z' },
    { ...rate, id: 'late', buy_rate: 0.8, timestamp: '2026-02-01T00:00:00.000Z' },
  );
  const editing = {
    transferGroupId: 'transfer',
    from: { walletId: null, currency: 'USD', amount: 100 },
    to: { walletId: null, currency: 'EUR', amount: 90 },
    paidAt: '2026-01-05T09:00:00.000Z',
    note: null,
  };
  const user = await clinic.show(
    <EnabledCurrenciesProvider value={['USD', 'EUR']}>
      <WalletTransferLayer isOpen onClose={vi.fn()} editing={editing} />
    </EnabledCurrenciesProvider>,
  );
  // The rate shows at first, because 90 is exactly 100 * 0.9 at the early rate. Waiting for it
  // makes sure that its later absence comes from the new date.
  await screen.findByTestId('wallet-transfer-rate');
  await enter(user, 'wallet-transfer-date', '5/2/2026');
  await user.tab();
  await waitFor(() => expect(screen.queryByTestId('wallet-transfer-rate')).toBeNull());
  // The later rate would give 100 * 0.8 = 80, but a new day alone must not rewrite an amount that
  // was already recorded.
  expect(field('wallet-transfer-toAmount').value).toBe('90');
  // Changing the sent amount does reckon anew, now at the rate of the new day: 50 * 0.8 = 40.
  await enter(user, 'wallet-transfer-amount', '50');
  await waitFor(() => expect(field('wallet-transfer-toAmount').value).toBe('40'));
});

it('corrects a wallet to the counted amount, also when money arrives meanwhile', async () => {
  const row = { organization_id: 'clinic', currency: 'USD', paid_at: '2026-03-01T09:00:00.000Z' };
  const take = (id: string, amount: number) =>
    clinic.insert('transactions', { ...row, id, amount, kind: 'paid_by_patient_to_organization' });
  // Decimal fractions such as 33.3 and 66.6 need not add up to exactly 99.9 in floating point. The
  // wallet must still be shown as matching, since a difference below half a cent counts as none.
  await take('first', 33.3);
  await take('second', 66.6);
  const wallet = { organizationId: 'clinic', currency: 'USD', walletId: null, walletLabel: 'الصندوق' };
  const onClose = vi.fn();
  // `currentTotal` is outdated: the layer reads the total itself.
  const user = await clinic.show(<BalanceWalletLayer {...wallet} currentTotal={5} isOpen onClose={onClose} />);
  const preview = () => screen.getByTestId('balance-wallet-preview').textContent;

  await enter(user, 'balance-wallet-on-hand', '99.9');
  await waitFor(() => expect(preview()).toContain('المحفظة مطابقة'));
  await enter(user, 'balance-wallet-on-hand', '120');
  expect(preview()).toMatch(/سنودع.*20\.1/);
  // The total becomes 150 while the layer is open. The preview offered to deposit 120 - 99.9 =
  // 20.1, so saving it now would leave a wrong balance and has to be refused.
  await take('third', 50.1);
  await user.click(screen.getByTestId('balance-wallet-save'));
  await screen.findByText(/تغيّر رصيد المحفظة/);
  await clinic.sync();
  // The counted 120 stays in the field, and against the new total of 150 it means withdrawing 30.
  await waitFor(() => expect(preview()).toMatch(/سنسحب.*30/));
  expect(onClose).not.toHaveBeenCalled();

  await user.click(screen.getByTestId('balance-wallet-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const correction = (await readRows()).find(({ kind }) => kind === 'deducted_from_organization_capital');
  // The total is a sum of fractions, so the difference is compared only up to rounding.
  expect(correction?.amount).toBeCloseTo(30, 6);
});
