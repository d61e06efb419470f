import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { BALANCE_ADJUSTMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { stableUuid } from '#/utils/stableUuid';
import { UserFacingError } from '#/utils/UserFacingError';
import { walletKeyOf } from '../wallets/walletKeys';
import { walletDifference } from './walletDifference';
import { readWalletTotal, type Wallet } from './walletTotal';

type Correction = Omit<Wallet, 'walletId'> & {
  walletId?: string | null;
  /** The total that the user saw. */
  currentTotal: number;
  /** The amount that the user counted in the wallet. */
  onHand: number;
  createdByMemberId?: string | null;
  note?: string | null;
};

/**
 * Two offline devices may record the same correction. The id is derived from the wallet's earlier corrections, so that
 * both write the same row, and the server keeps one.
 */
const nextCorrectionId = async (tx: Kysely<ClinicDatabase>, { organizationId, currency, walletId }: Wallet) => {
  const earlier = await tx
    .selectFrom('transactions')
    .where('organization_id', '=', organizationId)
    .where('preferred_display_currency', 'is', null)
    .where('wallet_id', 'is', walletId)
    .where('currency', '=', currency)
    .where('kind', 'in', BALANCE_ADJUSTMENT_KINDS)
    .orderBy('id')
    .select('id')
    .execute();
  const wallet = walletKeyOf(walletId, currency);
  const text = ['wallet_corrections', organizationId, wallet, ...earlier.map(({ id }) => id)].join(':');
  return stableUuid(organizationId, text);
};

/** Records the difference between the counted amount and the wallet's total; resolves to null if there is none. */
export const submitBalanceWalletTransaction = async (
  db: Kysely<ClinicDatabase>,
  { currentTotal, onHand, createdByMemberId = null, note, ...given }: Correction,
) => {
  const difference = walletDifference(onHand, currentTotal);
  if (difference === 0) return null;
  const wallet = { ...given, walletId: given.walletId || null };
  const kind = difference > 0 ? 'added_to_organization_capital' : 'deducted_from_organization_capital';
  const amount = Math.abs(difference);
  const nowIso = new Date().toISOString();

  const transactionId = await db.transaction().execute(async (tx) => {
    const total = await readWalletTotal(tx, wallet);
    if (walletDifference(total, currentTotal) !== 0) {
      throw new UserFacingError('تغيّر رصيد المحفظة في هذه الأثناء. تلزم مراجعة الفرق ثمّ الحفظ مجدّدًا.');
    }
    const id = await nextCorrectionId(tx, wallet);
    await tx
      .insertInto('transactions')
      .values({
        id,
        organization_id: wallet.organizationId,
        kind,
        amount,
        currency: wallet.currency,
        wallet_id: wallet.walletId,
        paid_at: nowIso,
        notes: note?.trim() || null,
        created_by_member_id: createdByMemberId,
        created_at: nowIso,
        updated_at: nowIso,
      })
      .execute();
    return id;
  });
  return { transactionId, kind, amount };
};
