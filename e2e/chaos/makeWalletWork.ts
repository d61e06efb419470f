/*
 * Makes the random tasks that move the clinic's own money: expenses, transfers between wallets,
 * cash counts and the replacement of wallets. New entries start from a random wallet and its
 * currency, while corrections and deletions start from a row that is already in the device's
 * database and stop if there is none. The tasks come back as a plain list for the caller to mix
 * with others, and errors are left for the caller to sort out.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { submitBalanceWalletTransaction } from '../../apps/clinic/src/records/money/walletCorrections/submitBalanceWalletTransaction';
import { readWalletTotal } from '../../apps/clinic/src/records/money/walletCorrections/walletTotal';
import { walletKeyOf } from '../../apps/clinic/src/records/money/wallets/walletKeys';
import { addWallet, deleteWallet } from '../../apps/clinic/src/records/money/wallets/walletWrites';
import { deleteWalletTransfer } from '../../apps/clinic/src/records/money/walletTransfers/deleteWalletTransfer';
import { submitWalletTransfer } from '../../apps/clinic/src/records/money/walletTransfers/submitWalletTransfer';
import { updateWalletTransfer } from '../../apps/clinic/src/records/money/walletTransfers/updateWalletTransfer';
import { submitExpenseTransaction } from '../../apps/clinic/src/records/payments/expense/submitExpenseTransaction';
import type { Random } from '../../apps/server/src/sampleClinics/random.ts';

type Db = Kysely<ClinicDatabase>;
/**
 * No patient is needed here, so a desk that also carries one fits as well.
 */
type Desk = { db: Db; memberId: string };
type Scene = {
  random: Random;
  organizationId: string;
  currencies: readonly string[];
  amountIn(currency: string): number;
};

/** What people do at random with the clinic's own money. Work that is frequent stands in the list twice. */
export const makeWalletWork = ({ random, organizationId, currencies, amountIn }: Scene) => {
  /** A wallet that the clinic has added, or the one that a currency has without being added. */
  const anyWallet = async ({ db }: Desk) => {
    const made = await db.selectFrom('wallets').select(['id', 'currency']).orderBy('id').execute();
    const wallets = made.map(({ id, currency }) => ({ walletId: id as string | null, currency: currency ?? '' }));
    // Each currency adds a choice with a null id, so two added wallets and three currencies make
    // five choices, and a clinic without wallets still has three.
    return random.pick([...wallets, ...currencies.map((currency) => ({ walletId: null, currency }))]);
  };
  // Picks one row of the given kind, or gives undefined if there is none. For a transfer this is
  // the outgoing half, from which the other half can be found.
  const anyOf = async (desk: Desk, kind: 'paid_by_organization_as_expense' | 'transferred_out_of_wallet') => {
    const rows = await desk.db.selectFrom('transactions').selectAll().where('kind', '=', kind).orderBy('id').execute();
    return rows.length > 0 ? random.pick(rows) : undefined;
  };

  const spend = async (desk: Desk) => {
    const { walletId, currency } = await anyWallet(desk);
    const paid_at = new Date().toISOString();
    // The currency comes from the wallet, so the expense and the key of its wallet agree.
    await submitExpenseTransaction(desk.db, {
      values: { amount: amountIn(currency), currency, paid_at, wallet_key: walletKeyOf(walletId, currency) },
      organizationId,
      createdByMemberId: desk.memberId,
      defaultCurrency: 'USD',
    });
  };

  const correctExpense = async (desk: Desk) => {
    const expense = await anyOf(desk, 'paid_by_organization_as_expense');
    if (!expense) return;
    const { walletId, currency } = await anyWallet(desk);
    const wallet_key = walletKeyOf(walletId, currency);
    // Either the amount changes within the expense's own currency, or the expense moves to another
    // wallet. In a move the currency goes with the key, since a wallet is picked together with its
    // currency.
    const values = random.pick([{ amount: amountIn(expense.currency ?? '') }, { currency, wallet_key }]);
    await submitExpenseTransaction(desk.db, {
      values,
      existingId: expense.id,
      organizationId,
      defaultCurrency: 'USD',
    });
  };

  const transfer = async (desk: Desk) => {
    // The two picks are independent, so both can land on the same wallet. The amounts below are
    // drawn separately too and follow no exchange rate: 20 USD may go out and 130 EUR come in.
    const [from, to] = [await anyWallet(desk), await anyWallet(desk)];
    await submitWalletTransfer(desk.db, {
      organizationId,
      from: { ...from, amount: amountIn(from.currency) },
      to: { ...to, amount: amountIn(to.currency) },
      note: null,
      createdByMemberId: desk.memberId,
    });
  };

  const correctTransfer = async (desk: Desk) => {
    const out = await anyOf(desk, 'transferred_out_of_wallet');
    const transferGroupId = out?.transfer_group_id;
    if (!transferGroupId) return;
    // A transfer is two rows that share a group id. If the incoming one is missing, this throws,
    // so a transfer that has lost a half does not pass unnoticed.
    const into = await desk.db
      .selectFrom('transactions')
      .selectAll()
      .where('transfer_group_id', '=', transferGroupId)
      .where('kind', '=', 'transferred_into_wallet')
      .executeTakeFirstOrThrow();
    // Brings either row into the shape that a transfer's side has in the form, with plain values
    // in place of missing ones.
    const sideOf = ({ wallet_id, currency, amount }: typeof into) => ({
      walletId: wallet_id,
      currency: currency ?? '',
      amount: amount ?? 0,
    });
    const paidAt = out.paid_at ?? '';
    const opened = { transferGroupId, from: sideOf(out), to: sideOf(into), paidAt, note: out.notes };
    const { from, to } = opened;
    // One thing changes per run. The third choice moves the incoming side to the wallet that its
    // currency has by itself, leaving currency and amount alone.
    const change = random.pick([
      { from: { ...from, amount: amountIn(from.currency) } },
      { to: { ...to, amount: amountIn(to.currency) } },
      { to: { ...to, walletId: null } },
      { paidAt: new Date().toISOString(), note: 'تصحيح' },
    ]);
    // The change is spread last so that it overrides the opened values, while opened itself still
    // carries the state before the change.
    await updateWalletTransfer(desk.db, { organizationId, opened, ...opened, ...change });
  };

  const takeTransferBack = async (desk: Desk) => {
    const out = await anyOf(desk, 'transferred_out_of_wallet');
    const transferGroupId = out?.transfer_group_id;
    if (transferGroupId) await deleteWalletTransfer(desk.db, { transferGroupId, organizationId });
  };

  const count = async (desk: Desk) => {
    const wallet = { ...(await anyWallet(desk)), organizationId };
    const currentTotal = await readWalletTotal(desk.db, wallet);
    // The count is made to differ from the books in either direction: with a total of 200 and a
    // draw of 35, the cash on hand becomes 235 or 165. With a small total it can fall below zero.
    const difference = amountIn(wallet.currency) * random.pick([1, -1]);
    await submitBalanceWalletTransaction(desk.db, {
      ...wallet,
      currentTotal,
      onHand: currentTotal + difference,
      createdByMemberId: desk.memberId,
    });
  };

  const replaceWallet = async (desk: Desk) => {
    const { walletId, currency } = await anyWallet(desk);
    const wallet = { organizationId, createdByMemberId: desk.memberId, name: 'درج', currency, kind: 'cash_box' };
    await addWallet(desk.db, wallet);
    // The new wallet of the same currency is added before the old one goes. A currency's own
    // wallet has no id and cannot be deleted, so in that case the clinic simply gains a wallet.
    if (walletId) await deleteWallet(desk.db, walletId);
  };

  return [
    spend,
    spend,
    correctExpense,
    transfer,
    transfer,
    correctTransfer,
    correctTransfer,
    takeTransferBack,
    count,
    replaceWallet,
  ];
};
