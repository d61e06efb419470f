/*
 * Tests the wallets screen through its interface against a test clinic with a real database. Each
 * test gets a new clinic with both wallet flags on, inserts the rows it needs, and only then shows
 * the screen. The cases cover adding a wallet, hiding actions without permission, and a failed
 * read.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { isCustomWalletsEnabled$, isWalletsSettingsEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { WalletsSettingsScreen } from './WalletsSettingsScreen';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The flags live outside the clinic, so they are set again before each test.
  isCustomWalletsEnabled$.set(true);
  isWalletsSettingsEnabled$.set(true);
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const show = () =>
  clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <WalletsSettingsScreen />
    </UserProvider>,
  );
const wallet = { organization_id: 'clinic', currency: 'USD', kind: 'cash_box' };

it('adds a wallet, and refuses a name that is taken', async () => {
  // The old wallet is archived, which shows that an archived wallet still keeps its name taken.
  await clinic.insert('wallets', { id: 'old', ...wallet, name: 'أ', archived_at: '2026-01-01' });
  const user = await show();
  await user.click(screen.getByTestId('add-wallet'));
  await user.type(await screen.findByTestId('wallet-name'), 'أ');
  await screen.findByText('لهذه العملة محفظة مؤرشفة بهذا الاسم. اختر عملة أخرى أو اسمًا آخر.');
  await user.click(screen.getByTestId('save-wallet'));
  // Typing continues after the refused name, so "أ" becomes "أب", which is free.
  await user.type(screen.getByTestId('wallet-name'), 'ب');
  await user.click(screen.getByTestId('save-wallet'));
  const added = { name: 'أب', currency: 'USD', kind: 'bank_account', sort_order: 1 };
  // The list must match in length too, so exactly one new row proves that the first click on save
  // stored nothing.
  await waitFor(async () =>
    expect(await clinic.db.selectFrom('wallets').selectAll().where('id', '!=', 'old').execute()).toMatchObject([added]),
  );
});

// Each row pairs the refused permission with the menu labels that remain: without edit only delete
// is left, and without delete only archive.
it.each([
  ['wallets.edit', ['حذف']],
  ['wallets.delete', ['أرشفة']],
])('hides what needs the missing permission %s', async (refused, expected) => {
  clinic.refused.add(refused);
  await clinic.insert('wallets', { id: 'box', ...wallet, name: 'الخزنة' });
  const user = await show();
  await user.click(await screen.findByTestId('wallet-menu-box'));
  expect((await screen.findByRole('menu')).textContent).toBe(expected.join(''));
  // The edit button depends on the edit permission alone, so refusing delete must leave it in
  // place.
  expect(screen.queryAllByTestId('edit-wallet-box')).toHaveLength(refused === 'wallets.edit' ? 0 : 1);
});

it('does not say that there are no wallets when they could not be read', async () => {
  // Without the view the query fails instead of returning no rows, so the screen has to show its
  // error text.
  await clinic.powersync.execute('DROP VIEW wallets');
  await show();
  await screen.findByText('تعذّر عرض المحافظ');
});
