/*
 * Renders the lab payment fields inside a real `FormLayer`, against a test clinic with its own
 * database, and checks what the form submits and when it offers a choice of wallet. The tests seed
 * wallets first, then show `Payment`, then act or look. `save` stands in for the submit handler
 * and is shared by the tests, so it is cleared before each one.
 */
import { screen, waitFor } from '@testing-library/react';
import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { isCustomWalletsEnabled$ } from '#/library/flags/featureFlags';
import { openTestClinic } from '#test/openTestClinic';
import { LabWorkPaymentFormContent } from './LabWorkPaymentFormContent';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const save = vi.fn();

// Wallets are switched on by default here; a test that needs them off sets the flag itself before
// it renders.
beforeEach(async () => {
  clinic = await openTestClinic();
  isCustomWalletsEnabled$.set(true);
  save.mockClear();
});
afterEach(() => clinic.close());

/**
 * Spread before each row in `addWallets`, so a row that brings its own `archived_at` overrides the
 * null and becomes archived.
 */
const wallet = { organization_id: 'clinic', archived_at: null };
const addWallets = (...rows: { id: string; name: string; currency: string; archived_at?: string }[]) =>
  clinic.db
    .insertInto('wallets')
    .values(rows.map((row) => ({ ...wallet, ...row })))
    .execute();

/**
 * Plays the part of the surrounding form: it owns the focus ref, the initial values and the footer
 * with the save button. The form starts with a currency and a date but no amount, so a save fails
 * until an amount is entered.
 */
function Payment({ remaining = 60, walletKey }: { remaining?: number; walletKey?: string }) {
  const initialFocusRef = useRef<TextInput>(null);
  const initialValues = { currency: 'USD', paid_at: '2026-12-01T09:00:00.000Z', wallet_key: walletKey };
  return (
    <FormLayer
      isOpen
      title="دفعة للمخبر"
      initialFocusRef={initialFocusRef}
      wrapperProps={{ initialValues, onSubmit: save }}
      footer={<Footer />}
    >
      <LabWorkPaymentFormContent
        initialFocusRef={initialFocusRef}
        itemName="تاج زيركون"
        currency="USD"
        remainingAmount={remaining}
      />
    </FormLayer>
  );
}

it('pays the lab the remaining amount from a wallet in the work’s currency', async () => {
  await addWallets(
    { id: 'dollars', name: 'صندوق الدولار', currency: 'USD' },
    { id: 'euros', name: 'صندوق اليورو', currency: 'EUR' },
  );
  const user = await clinic.show(<Payment />);
  // Waits for the initial focus to arrive first, so that it cannot move while the clicks below are
  // under way.
  await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('المبلغ المدفوع للمخبر')));
  await user.click(screen.getByRole('button', { name: 'حفظ' }));
  // The amount is still empty, and it is required, so the first press of save must not reach the
  // handler.
  expect(save).not.toHaveBeenCalled();

  // Fills in the default `remaining` of 60, which the submitted values must contain at the end.
  await user.click(screen.getByRole('button', { name: 'كامل المبلغ المتبقي' }));
  await user.click(await screen.findByRole('button', { name: 'اختر المحفظة: دولار' }));
  // The keys below act on the open list, so it has to be there before they are pressed.
  await screen.findByRole('listbox');
  // Next to the default one: the wallet of euros is not offered.
  await user.keyboard('{ArrowDown}{Enter}');
  await screen.findByRole('button', { name: 'اختر المحفظة: صندوق الدولار (دولار)' });
  await user.click(screen.getByRole('button', { name: 'حفظ' }));
  await waitFor(() => expect(save).toHaveBeenCalled());
  expect(save.mock.calls[0]?.[0]).toMatchObject({ amount: 60, currency: 'USD', wallet_key: 'dollars' });
});

// Each row gives a name, the wallet flag, what to set up, and whether the picker is expected. An
// archived wallet counts as a choice only if the payment already lies in it, while a named default
// wallet is enough by itself. With the flag off, neither brings up the picker.
it.each<[string, boolean, { archivedKey?: boolean; name?: boolean }, boolean]>([
  ['an archived wallet alone', true, {}, false],
  ['an archived wallet that the payment lies in', true, { archivedKey: true }, true],
  ['a default wallet with a name', true, { name: true }, true],
  ['wallets that are switched off', false, { archivedKey: true, name: true }, false],
])('offers wallets where there is a choice: %s', async (_case, isEnabled, { archivedKey, name }, isOffered) => {
  isCustomWalletsEnabled$.set(isEnabled);
  await addWallets({ id: 'old', name: 'صندوق قديم', currency: 'USD', archived_at: '2026-01-01T00:00:00.000Z' });
  if (name) {
    const row = { id: 'name', organization_id: 'clinic', currency: 'USD', name: 'الدرج' };
    await clinic.db.insertInto('default_wallet_names').values(row).execute();
  }
  // With 0 remaining there is nothing to fill in, so the button for the full remainder must be
  // missing in each of these cases, as the last line checks.
  await clinic.show(<Payment remaining={0} walletKey={archivedKey ? 'old' : undefined} />);
  // Two of the cases expect no picker. Without this wait, they could pass merely because the
  // wallets had not been loaded yet.
  await clinic.sync();
  expect(screen.queryByRole('button', { name: /اختر المحفظة/ }) !== null).toBe(isOffered);
  expect(screen.queryByText('كامل المبلغ المتبقي')).toBeNull();
});
