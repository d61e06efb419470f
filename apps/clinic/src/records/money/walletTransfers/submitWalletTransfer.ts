/*
 * Records a new transfer as a payment group and two transaction rows, one for each direction. The
 * sides are checked before the database is touched, and the writes share one database transaction,
 * so a failure leaves no half of a transfer behind. The group is inserted before the rows that
 * refer to it.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';
import { insertEnteredAmount } from '../enteredAmounts';
import { insertPaymentGroup } from '../paymentGroups';
import { checkTransferSides, type TransferSides } from './transferSides';

type NewTransfer = TransferSides & {
  organizationId: string;
  note: string | null | undefined;
  /** The time of the transfer; by default, now. */
  paidAt?: string;
  createdByMemberId?: string | null;
};

/** Transfers money between wallets. A transfer has two rows, which are always written, changed and deleted together. */
export const submitWalletTransfer = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, note, paidAt, createdByMemberId = null, ...given }: NewTransfer,
): Promise<{ transferGroupId: string; outLegId: string; inLegId: string }> => {
  const { from, to, isBetweenCurrencies } = checkTransferSides(given);
  // A note of nothing but spaces is stored as null.
  const notes = note?.trim() || null;
  // The first id serves as the payment group's id and as both group columns of the two rows, so
  // the whole transfer can be found by it.
  const [transferGroupId, outLegId, inLegId] = [createId(), createId(), createId()];
  const nowIso = new Date().toISOString();
  // `other` is the opposite side, needed for the amount in the second currency.
  const legs = [
    { id: outLegId, kind: 'transferred_out_of_wallet', side: from, other: to },
    { id: inLegId, kind: 'transferred_into_wallet', side: to, other: from },
  ] as const;

  await db.transaction().execute(async (tx) => {
    await insertPaymentGroup(tx, {
      id: transferGroupId,
      organizationId,
      kind: 'wallet_transfer',
      notes,
      createdByMemberId,
      nowIso,
    });
    for (const { id, kind, side, other } of legs) {
      await tx
        .insertInto('transactions')
        .values({
          id,
          organization_id: organizationId,
          kind,
          amount: side.amount,
          currency: side.currency,
          wallet_id: side.walletId || null,
          transfer_group_id: transferGroupId,
          payment_group_id: transferGroupId,
          paid_at: paidAt || nowIso,
          notes,
          created_by_member_id: createdByMemberId,
          created_at: nowIso,
          updated_at: nowIso,
        })
        .execute();
      // For 100 USD to 90 EUR, the outgoing row holds 100 USD with 90 EUR as its entered amount,
      // and the incoming row holds 90 EUR with 100 USD. Within one currency this is skipped.
      const entered = { currency: other.currency, amount: other.amount };
      if (isBetweenCurrencies) await insertEnteredAmount(tx, id, entered, nowIso);
    }
  });
  return { transferGroupId, outLegId, inLegId };
};
