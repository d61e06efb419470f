import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { renewConversions } from '#/records/money/renewConversions';
import { UserFacingError } from '#/utils/UserFacingError';

/** Undefined values stay as they are. */
type PaymentEdit = {
  paymentGroupId: string;
  notes?: string | null;
  paidAt?: string;
};

export const PAYMENT_GONE_ERROR = 'لم تُحفظ التعديلات: حُذفت هذه الدفعة في هذه الأثناء، أو لم تعد متاحة لك.';

/** Changes the note of a payment group, and the date of all its rows, including those that the list doesn't show. */
export const submitPaymentEdit = async (
  db: Kysely<ClinicDatabase>,
  { paymentGroupId, notes, paidAt }: PaymentEdit,
): Promise<void> => {
  const updated_at = new Date().toISOString();
  await db.transaction().execute(async (tx) => {
    if (notes !== undefined) {
      const stored = await tx
        .selectFrom('payment_groups')
        .select('id')
        .where('id', '=', paymentGroupId)
        .executeTakeFirst();
      if (!stored) throw new UserFacingError(PAYMENT_GONE_ERROR);
      const change = { notes: notes?.trim() || null, updated_at };
      await tx.updateTable('payment_groups').set(change).where('id', '=', paymentGroupId).execute();
    }
    if (paidAt !== undefined) {
      const rows = await tx
        .selectFrom('transactions')
        .where('payment_group_id', '=', paymentGroupId)
        .select(['id', 'amount', 'currency', 'preferred_display_currency', 'paid_at'])
        .execute();
      if (rows.length === 0) throw new UserFacingError(PAYMENT_GONE_ERROR);
      await tx
        .updateTable('transactions')
        .set({ paid_at: paidAt, updated_at })
        .where('payment_group_id', '=', paymentGroupId)
        // If some rows are paid already, the unpaid ones stay unpaid.
        .$if(
          rows.some(({ paid_at }) => paid_at !== null),
          (update) => update.where('paid_at', 'is not', null),
        )
        .execute();
      await renewConversions(tx, 'transactions', rows);
    }
  });
};
