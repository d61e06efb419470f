import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../../utils/createId';
import { walletDifference } from './walletDifference';
import { readWalletTotal } from './walletTotal';

type Correction = {
  organizationId: string;
  currency: string;
  /** Null for the wallet that the currency has by itself. */
  walletId?: string | null;
  /** What the user was told that the wallet holds. */
  currentTotal: number;
  /** What it does hold. */
  onHand: number;
  createdByMemberId?: string | null;
  note?: string | null;
};

/** Records by how much a wallet's total was wrong; null where it was right. */
export const submitBalanceWalletTransaction = async (
  db: Kysely<ClinicDatabase>,
  {
    organizationId,
    currency,
    walletId = null,
    currentTotal,
    onHand,
    createdByMemberId = null,
    note = null,
  }: Correction,
) => {
  const difference = walletDifference(onHand, currentTotal);
  if (difference === 0) return null;
  const nowIso = new Date().toISOString();
  const row = {
    id: createId(),
    organization_id: organizationId,
    kind: difference > 0 ? 'added_to_organization_capital' : 'deducted_from_organization_capital',
    amount: Math.abs(difference),
    currency,
    wallet_id: walletId || null,
    paid_at: nowIso,
    notes: note?.trim() || null,
    created_by_member_id: createdByMemberId,
    created_at: nowIso,
    updated_at: nowIso,
  } as const;

  await db.transaction().execute(async (tx) => {
    const total = await readWalletTotal(tx, { organizationId, currency, walletId });
    if (walletDifference(total, currentTotal) !== 0) {
      throw new Error('تغيّر رصيد المحفظة في هذه الأثناء. راجع الفرق ثمّ احفظ مجدّدًا.');
    }
    await tx.insertInto('transactions').values(row).execute();
  });
  return { transactionId: row.id, kind: row.kind, amount: row.amount };
};
