/*
 * Runs the wallet writes against a test database that is opened before each test and closed after
 * it, then reads the rows back to compare them.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { addWallet, deleteWallet, saveWalletName, WALLET_GONE_ERROR } from './walletWrites';

let device: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  device = await openTestDatabase();
});
afterEach(() => device.powersync.close());

const clinic = { organization_id: 'clinic' };

// The new place is one more than the highest, counted from 0 at least: 7 gives 8, while 0 and -3
// give 1. Without rows the maximum is null, which counts as 0 and gives 1 too.
it.each([
  ['after all others, archived ones too', [1, 4, 7], 8],
  ['in the first place if the others have none', [0, -3], 1],
  ['in the first place if there is no other', [], 1],
])('puts a new wallet %s', async (_, places, expected) => {
  const others = places.map((sort_order) => ({
    id: `wallet${sort_order}`,
    ...clinic,
    sort_order,
    archived_at: '2026',
  }));
  if (others.length > 0) await device.insert('wallets', ...others);
  // Another clinic's wallet must not count; with it, the new one would get place 51.
  await device.insert('wallets', { id: 'elsewhere', organization_id: 'other', sort_order: 50 });
  const wallet = { name: ' شام   كاش ', currency: 'USD', kind: 'digital' };
  await addWallet(device.db, { organizationId: 'clinic', createdByMemberId: 'me', ...wallet });
  // The creator's id finds the new row, since its own id is generated and the other rows have no
  // creator.
  const added = await device.db.selectFrom('wallets').where('created_by_member_id', '=', 'me').selectAll().execute();
  expect(added).toMatchObject([{ ...clinic, ...wallet, name: 'شام كاش', sort_order: expected, archived_at: null }]);
});

it('says so when the wallet that is renamed was deleted meanwhile', async () => {
  await device.insert('wallets', { id: 'box', ...clinic, name: 'صندوق' });
  const wallet = { walletId: 'box', currency: 'USD' };
  // A function, so that the same rename can run before and after the wallet is deleted.
  const rename = () => saveWalletName(device.db, { organizationId: 'clinic', wallet, name: 'الاستقبال' });
  await rename();
  expect(await device.db.selectFrom('wallets').select('name').execute()).toEqual([{ name: 'الاستقبال' }]);
  await deleteWallet(device.db, 'box');
  // An update that matches no row would succeed silently, so `updateWallet` looks for the wallet
  // first and throws.
  await expect(rename()).rejects.toThrow(WALLET_GONE_ERROR);
});

it('moves the money of a deleted wallet to the default one', async () => {
  await device.insert('wallets', { id: 'box', ...clinic }, { id: 'bank', ...clinic });
  // The second transaction shows that money in other wallets stays where it is.
  await device.insert(
    'transactions',
    { id: 'a', ...clinic, amount: 5, currency: 'USD', wallet_id: 'box' },
    { id: 'b', ...clinic, amount: 7, currency: 'USD', wallet_id: 'bank' },
  );
  await deleteWallet(device.db, 'box');
  const rows = await device.db.selectFrom('transactions').select(['id', 'amount', 'wallet_id']).orderBy('id').execute();
  expect(rows).toEqual([
    { id: 'a', amount: 5, wallet_id: null },
    { id: 'b', amount: 7, wallet_id: 'bank' },
  ]);
  expect(await device.db.selectFrom('wallets').select('id').execute()).toEqual([{ id: 'bank' }]);
});
