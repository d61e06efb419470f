/*
 * Runs submitting, updating and deleting of transfers against a real test database and compares
 * the rows left behind. Each transfer is two rows in `transactions` under one payment group, and
 * between currencies each row also has an amount in the other currency. readRows shows these as
 * short strings and countRows as three numbers, so a test can check both the content and that
 * nothing was left over. Each test gets a new database, so counts start from zero.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { deleteWalletTransfer } from './deleteWalletTransfer';
import { submitWalletTransfer } from './submitWalletTransfer';
import { createBuildTransferLegsQuery, transferCounterpartsByLegId } from './transferLegs';
import type { TransferSide } from './transferSides';
import { updateWalletTransfer } from './updateWalletTransfer';

/**
 * The one wallet that has a row of its own; it holds USD. A side without a wallet id stands for
 * its currency's default wallet.
 */
const BOX = 'e0000000-0000-4000-8000-000000000000';
const organizationId = 'clinic';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
  await database.insert('wallets', { id: BOX, organization_id: organizationId, name: 'الخزنة', currency: 'USD' });
});
afterEach(() => database.powersync.close());

const side = (amount: number, currency = 'USD', walletId: string | null = null): TransferSide => ({
  walletId,
  currency,
  amount,
});

/** Each row as "-100 USD box = 90 EUR": what it moves, where, and what is on the other side. */
const readRows = async () => {
  const { db } = database;
  // Descending by kind puts 'transferred_out_of_wallet' before 'transferred_into_wallet', so the
  // outgoing row comes first in the expected lists.
  const legs = await db.selectFrom('transactions').selectAll().orderBy('kind', 'desc').execute();
  const others = await db.selectFrom('transaction_other_currency_amounts').selectAll().execute();
  return legs.map(({ id, kind, amount, currency, wallet_id }) => {
    const sign = kind === 'transferred_out_of_wallet' ? '-' : '+';
    // Joined without a limit, so a duplicate amount for the same row would show up as a second " =
    // 90 EUR" and fail the comparison.
    const known = others.filter((other) => other.transaction_id === id).map((it) => ` = ${it.amount} ${it.currency}`);
    return `${sign}${amount} ${currency}${wallet_id ? ' box' : ''}${known.join('')}`;
  });
};
const countRows = async () => {
  const { db } = database;
  const [legs, others, groups] = await Promise.all([
    db.selectFrom('transactions').select('id').execute(),
    db.selectFrom('transaction_other_currency_amounts').select('id').execute(),
    db.selectFrom('payment_groups').select('id').execute(),
  ]);
  // The order is transfer rows, other-currency amounts, groups: one transfer from USD to EUR gives
  // [2, 2, 1].
  return [legs.length, others.length, groups.length];
};

const NO_AMOUNT = 'أدخل مبلغًا أكبر من الصفر';
const SAME_WALLET = 'لا يمكن التحويل من المحفظة إلى نفسها';

// The last column is either the rows expected or the message of the refusal. Within one currency
// the amount that leaves also arrives: 100 out and a typed 90 in give +100. Between currencies
// both amounts count, so an arriving 0 is refused there.
it.each<[string, from: TransferSide, to: TransferSide, string[] | string]>([
  ['within a currency', side(100), side(90, 'USD', BOX), ['-100 USD', '+100 USD box']],
  ['between currencies', side(100, 'USD', BOX), side(90, 'EUR'), ['-100 USD box = 90 EUR', '+90 EUR = 100 USD']],
  ['nothing', side(0), side(90, 'USD', BOX), NO_AMOUNT],
  ['less than a cent', side(0.004), side(0.004, 'USD', BOX), NO_AMOUNT],
  ['what is no number', side(Number.NaN), side(90, 'EUR'), NO_AMOUNT],
  ['what never arrives', side(100), side(0, 'EUR'), NO_AMOUNT],
  ['a default wallet to itself', side(100), { ...side(100), walletId: '' }, SAME_WALLET],
  ['a wallet to itself', side(100, 'USD', BOX), side(100, 'USD', BOX), SAME_WALLET],
])('transfers %s', async (_what, from, to, expected) => {
  // Not awaited yet, because the same promise is checked for a rejection in some cases and for its
  // ids in the others.
  const transfer = submitWalletTransfer(database.db, { organizationId, from, to, note: '  ' });
  if (typeof expected === 'string') {
    await expect(transfer).rejects.toThrow(expected);
    // A refusal must leave none of the three tables with a row, not even a group without its
    // transfer.
    expect(await countRows()).toEqual([0, 0, 0]);
    return;
  }
  const { transferGroupId, outLegId, inLegId } = await transfer;
  expect(await readRows()).toEqual(expected);
  const rows = await database.db.selectFrom('transactions').selectAll().execute();
  for (const row of rows) {
    // The note of two spaces is stored as null, and both rows carry the returned id as payment
    // group and as transfer group.
    expect(row).toMatchObject({ notes: null, payment_group_id: transferGroupId, transfer_group_id: transferGroupId });
    // Without a `paidAt`, the moment of creation is the moment of payment.
    expect(row.paid_at).toBe(row.created_at);
  }
  const counterparts = transferCounterpartsByLegId(
    await createBuildTransferLegsQuery([transferGroupId])(database.db).execute(),
  );
  // Looked up by its own id, each row must lead to the other one: the outgoing to the incoming and
  // the reverse.
  expect([outLegId, inLegId].map((id) => counterparts.get(id)?.id)).toEqual([inLegId, outLegId]);
});

it('takes the money out of one wallet at the same time as it puts it into the other, also for a day long past', async () => {
  const paidAt = '2026-01-05T10:00:00.000Z';
  await submitWalletTransfer(database.db, { organizationId, from: side(100), to: side(90, 'EUR'), note: '', paidAt });
  const rows = await database.db.selectFrom('transactions').select('paid_at').execute();
  // Both rows must have exactly the given time; a row stamped with the current time would fail
  // here.
  expect(rows).toEqual([{ paid_at: paidAt }, { paid_at: paidAt }]);
});

/**
 * Returns what was submitted together with the new ids, so the result can serve both as the base
 * of a change and as the `opened` state of a form.
 */
const record = async () => {
  const transfer = { from: side(100), to: side(90, 'EUR'), note: 'للرواتب', paidAt: '2026-03-01T09:00:00.000Z' };
  const ids = await submitWalletTransfer(database.db, { organizationId, ...transfer });
  return { ...transfer, ...ids };
};

it('updates a transfer in place, and keeps what another device has changed meanwhile', async () => {
  const opened = await record();
  const change = { organizationId, ...opened };
  // Stands for the other device: it moves the stored amounts to 110 and 99 while `opened` still
  // says 100 and 90.
  await updateWalletTransfer(database.db, { ...change, from: side(110), to: side(99, 'EUR') });
  // The amounts equal those in `opened`, so they count as untouched and the stored 110 and 99
  // stay. Only the wallet and the note differ from `opened`, and only they are written.
  await updateWalletTransfer(database.db, { ...change, opened, from: side(100, 'USD', BOX), note: ' ' });
  expect(await readRows()).toEqual(['-110 USD box = 99 EUR', '+99 EUR = 110 USD']);
  expect(await countRows()).toEqual([2, 2, 1]);
  const { db } = database;
  const notes = await db.selectFrom('payment_groups').select('notes').execute();
  // Three nulls: the blank note replaces the old one in the group and in both of its rows.
  expect([...notes, ...(await db.selectFrom('transactions').select('notes').execute())]).toEqual(
    Array(3).fill({ notes: null }),
  );
});

it.each<[string, legs: number, to: TransferSide, refusal: string]>([
  ['of which one row has not arrived', 1, side(90, 'EUR'), 'لم يكتمل تحميله على هذا الجهاز'],
  ['with a row too many', 3, side(90, 'EUR'), 'لم يكتمل تحميله على هذا الجهاز'],
  ['into another currency', 2, side(90, 'AED'), 'لا يمكن تغيير عملة التحويل'],
])('changes no transfer %s', async (_what, legs, to, refusal) => {
  const { transferGroupId, inLegId, note, paidAt } = await record();
  const { db, insert } = database;
  // Leaves only the outgoing row, as when the other has not been synced yet.
  if (legs === 1) await db.deleteFrom('transactions').where('id', '=', inLegId).execute();
  // A second incoming row in the same group, which makes three. With 2 in the table, neither
  // branch applies and the transfer is whole.
  const stray = { id: 'stray', kind: 'transferred_into_wallet', transfer_group_id: transferGroupId };
  if (legs === 3) await insert('transactions', { ...stray, organization_id: organizationId, amount: 1 });
  // Taken after the rows were removed or added, so the last comparison shows only what the refused
  // update did.
  const before = await readRows();
  const change = updateWalletTransfer(db, { organizationId, transferGroupId, from: side(50), to, note, paidAt });
  await expect(change).rejects.toThrow(refusal);
  expect(await readRows()).toEqual(before);
});

it('deletes both rows of a transfer, and no other payment', async () => {
  const { transferGroupId } = await record();
  await database.insert('payment_groups', { id: 'payment', organization_id: organizationId, kind: 'patient_payment' });
  // The id belongs to a patient payment, so the call must remove nothing: the transfer's rows and
  // both groups are still counted.
  await deleteWalletTransfer(database.db, { transferGroupId: 'payment', organizationId });
  expect(await countRows()).toEqual([2, 2, 2]);
  await deleteWalletTransfer(database.db, { transferGroupId, organizationId });
  // The one group left is the patient payment.
  expect(await countRows()).toEqual([0, 0, 1]);
});
