/*
 * Applies an edit to the two rows and the payment group of a recorded transfer, in one database
 * transaction. The entered sides are checked, then the stored rows are read and, if the opened
 * state is given, merged with the entry so that untouched parts keep their stored values. The
 * merged transfer is checked again before the first write. Group, rows, entered amounts and
 * conversions follow in that order, and an error rolls all of them back.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { isOfKind, WALLET_TRANSFER_IN_KINDS, WALLET_TRANSFER_OUT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { type EnteredAmount, insertEnteredAmount } from '../enteredAmounts';
import { ensurePaymentGroup } from '../paymentGroups';
import { renewConversions } from '../renewConversions';
import { checkTransferSides, type TransferSide, type TransferSides, type WalletTransferEdit } from './transferSides';
import { WalletTransferError } from './WalletTransferError';

type ChangedTransfer = TransferSides & {
  organizationId: string;
  transferGroupId: string;
  note: string | null | undefined;
  paidAt: string;
  /**
   * The transfer as the form showed it. What the user didn't change keeps changes that other devices have made since.
   */
  opened?: WalletTransferEdit;
};

/** Updates the row in place, so that two devices that change the same transfer write to the same row. */
const saveEnteredAmount = async (
  tx: Kysely<ClinicDatabase>,
  transactionId: string,
  { currency, amount }: EnteredAmount,
  nowIso: string,
) => {
  // A row of a transaction is identified here by its currency; if there is none yet, one is
  // inserted.
  const known = await tx
    .selectFrom('transaction_other_currency_amounts')
    .where('transaction_id', '=', transactionId)
    .where('currency', '=', currency)
    .select('id')
    .executeTakeFirst();
  if (!known) return insertEnteredAmount(tx, transactionId, { currency, amount }, nowIso);
  await tx
    .updateTable('transaction_other_currency_amounts')
    .where('id', '=', known.id)
    .set({ amount, updated_at: nowIso })
    .execute();
};

type StoredLeg = { amount: number | null; wallet_id: string | null; paid_at: string | null; notes: string | null };

/** The stored transfer with what the user changed in the opened one. If one amount was changed, both are taken. */
const mergeChanges = (
  { from, to, paidAt, notes }: TransferSides & { paidAt: string; notes: string | null },
  opened: WalletTransferEdit,
  { outLeg, inLeg }: Record<'outLeg' | 'inLeg', StoredLeg>,
) => {
  // Null and an empty id both stand for the default wallet, so a switch between them is no change.
  const isSameWallet = (one: string | null, other: string | null) => (one || null) === (other || null);
  // The amounts belong together. If the form opened with 100 and 90 and another device has stored
  // 110 and 99, entering 200 and 180 saves 200 and 180, while changing just a wallet keeps 110 and
  // 99.
  const hasNewAmount = from.amount !== opened.from.amount || to.amount !== opened.to.amount;
  const mergeSide = (side: TransferSide, before: TransferSide, leg: StoredLeg): TransferSide => ({
    ...side,
    amount: hasNewAmount ? side.amount : (leg.amount ?? side.amount),
    walletId: isSameWallet(side.walletId, before.walletId) ? leg.wallet_id : side.walletId,
  });
  // Date and note are written alike to both rows, so the outgoing one is enough to read them from.
  return {
    from: mergeSide(from, opened.from, outLeg),
    to: mergeSide(to, opened.to, inLeg),
    paidAt: paidAt === opened.paidAt ? outLeg.paid_at : paidAt,
    notes: notes === (opened.note?.trim() || null) ? outLeg.notes : notes,
  };
};

/** Changes amounts, wallets, date and note of a transfer, on both of its rows. Its currencies stay. */
export const updateWalletTransfer = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, transferGroupId, note, paidAt, opened, ...given }: ChangedTransfer,
): Promise<void> => {
  // Fails on invalid input before a transaction is opened. Within one currency it also copies the
  // sent amount to the other side, which the merge then compares.
  const entered = { ...checkTransferSides(given), paidAt, notes: note?.trim() || null };
  const nowIso = new Date().toISOString();

  await db.transaction().execute(async (tx) => {
    const legs = await tx
      .selectFrom('transactions')
      .where('organization_id', '=', organizationId)
      .where('transfer_group_id', '=', transferGroupId)
      .select(['id', 'kind', 'currency', 'created_by_member_id', 'amount', 'wallet_id', 'paid_at', 'notes'])
      .execute();
    const outLeg = legs.find(({ kind }) => isOfKind(WALLET_TRANSFER_OUT_KINDS, kind));
    const inLeg = legs.find(({ kind }) => isOfKind(WALLET_TRANSFER_IN_KINDS, kind));
    // Needs exactly one row for each direction; with fewer or more, the edit would not cover the
    // whole transfer.
    if (!outLeg || !inLeg || legs.length !== 2) {
      throw new WalletTransferError('تعذّر تعديل التحويل: لم يكتمل تحميله على هذا الجهاز');
    }
    // The update below doesn't write `currency`, so an amount entered in another currency would
    // end up under the old one.
    if (outLeg.currency !== entered.from.currency || inLeg.currency !== entered.to.currency) {
      throw new WalletTransferError('لا يمكن تغيير عملة التحويل؛ احذفه وسجّل تحويلًا جديدًا');
    }
    const merged = opened ? mergeChanges(entered, opened, { outLeg, inLeg }) : entered;
    // Two valid edits can merge into an invalid transfer. Say A to B was opened, another device
    // changed the source to C, and this user changed the destination to C: in one currency the
    // merge gives C to C, which is refused here.
    const { from, to, isBetweenCurrencies } = checkTransferSides(merged);
    const { notes } = merged;

    // The creator comes from the outgoing row, so the person editing isn't entered as the creator.
    await ensurePaymentGroup(tx, {
      id: transferGroupId,
      organizationId,
      kind: 'wallet_transfer',
      notes,
      createdByMemberId: outLeg.created_by_member_id,
      nowIso,
    });
    // Sets the note by id as a step of its own, after the group has been ensured.
    await tx
      .updateTable('payment_groups')
      .where('id', '=', transferGroupId)
      .set({ notes, updated_at: nowIso })
      .execute();
    // Pairs a row with its own side and with the opposite one, whose amount is saved as the
    // entered amount if the currencies differ.
    for (const [leg, side, other] of [
      [outLeg, from, to],
      [inLeg, to, from],
    ] as const) {
      await tx
        .updateTable('transactions')
        .where('id', '=', leg.id)
        .set({
          amount: side.amount,
          wallet_id: side.walletId || null,
          paid_at: merged.paidAt,
          notes,
          payment_group_id: transferGroupId,
          updated_at: nowIso,
        })
        .execute();
      if (isBetweenCurrencies) await saveEnteredAmount(tx, leg.id, other, nowIso);
    }
    // Comes last, when both rows already hold their new amounts and dates.
    await renewConversions(tx, 'transactions', legs);
  });
};
