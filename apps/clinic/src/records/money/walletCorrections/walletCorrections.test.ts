/*
 * Tests how a wallet's balance is corrected to a counted amount, against a real test database in
 * which the wallet starts with one income of 250. Each test opens its own databases through
 * `openDevice`, submits corrections with the total it assumes and the amount on hand, and closes
 * them at the end.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { submitBalanceWalletTransaction } from './submitBalanceWalletTransaction';

const BOX = 'e0000000-0000-4000-8000-000000000000';
const wallet = { organizationId: 'clinic', currency: 'USD' };

/** A device on which 250 lie in the wallet. */
const openDevice = async (walletId: string | null) => {
  const { db, insert, powersync } = await openTestDatabase();
  const row = { organization_id: 'clinic', kind: 'paid_by_patient_to_organization', paid_at: '2026-03-01' };
  await insert('transactions', { ...row, id: 'income', amount: 250, currency: 'USD', wallet_id: walletId });
  // The note holds only spaces, and the stored row is expected to have null instead.
  const correct = (currentTotal: number, onHand: number) =>
    submitBalanceWalletTransaction(db, { ...wallet, walletId, currentTotal, onHand, note: '  ' });
  return { db, powersync, correct };
};

// The amount stays positive either way and the kind carries the direction: 300 - 250 adds 50,
// while 200 against 250 deducts 50. A difference of 0.004 is below half a cent, so no row is
// written.
it.each([
  [null, 300, { kind: 'added_to_organization_capital', amount: 50, wallet_id: null }],
  [BOX, 200, { kind: 'deducted_from_organization_capital', amount: 50, wallet_id: BOX }],
  [null, 250.004, undefined],
])('records by how much wallet %s was wrong when it holds %d', async (walletId, onHand, expected) => {
  const { db, powersync, correct } = await openDevice(walletId);
  const answer = await correct(250, onHand);
  const stored = await db.selectFrom('transactions').selectAll().where('id', '!=', 'income').execute();
  expect(stored).toEqual(
    expected ? [expect.objectContaining({ ...expected, id: answer?.transactionId, notes: null })] : [],
  );
  await powersync.close();
});

it('gives the same correction on two devices one id, and each later correction a new one', async () => {
  const [one, other] = [await openDevice(null), await openDevice(null)];
  const first = await one.correct(250, 300);
  expect((await other.correct(250, 300))?.transactionId).toBe(first?.transactionId);
  expect((await one.correct(300, 320))?.transactionId).not.toBe(first?.transactionId);
  await Promise.all([one.powersync.close(), other.powersync.close()]);
});

it('refuses a correction of a balance that has changed since', async () => {
  const { powersync, correct } = await openDevice(null);
  // Raises the total to 300, so the 250 assumed by the next call is outdated.
  await correct(250, 300);
  await expect(correct(250, 330)).rejects.toThrow('تغيّر رصيد المحفظة');
  await powersync.close();
});
