import { isZeroAtDisplayPrecision, roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { renewConversions } from '#/records/money/renewConversions';
import { createId } from '#/utils/createId';
import { UserFacingError } from '#/utils/UserFacingError';

type Options = {
  /** The treatments with their prices before and after the discount. */
  treatments: readonly { id: string; name: string; amountBefore: number; amountAfter: number }[];
  currency: string;
  /** The discount, if it was entered as a percentage. Otherwise, each treatment's history shows an amount. */
  percent?: number;
  /** Tells whether the user may change the price of a treatment of this doctor. */
  canEditFinancials: (doctorId: string | null) => boolean;
};

export const changedMeanwhileError = (names: readonly string[]) =>
  `لم يُطبَّق الخصم، فقد تغيّر ما يلي في هذه الأثناء: ${names.join('، ')}. تلزم مراجعة المبالغ ثم إعادة المحاولة.`;

/** Lowers the prices of several treatments, all or none, and returns those that were lowered. */
export const submitDiscount = async (
  db: Kysely<ClinicDatabase>,
  { treatments, currency, percent, canEditFinancials }: Options,
) => {
  const now = new Date().toISOString();
  const discounted = treatments.filter(
    ({ amountBefore, amountAfter }) => !isZeroAtDisplayPrecision(amountBefore - amountAfter),
  );
  await db.transaction().execute(async (transaction) => {
    const stored = await transaction
      .selectFrom('treatments')
      .select(['id', 'amount', 'currency', 'assigned_organization_member_id as doctorId'])
      .where(
        'id',
        'in',
        treatments.map(({ id }) => id),
      )
      .execute();
    const isAsShown = ({ id, amountBefore }: (typeof treatments)[number]) => {
      const row = stored.find((treatment) => treatment.id === id);
      if (!row || (row.amount ?? 0) !== amountBefore) return false;
      return amountBefore === 0 || (row.currency === currency && canEditFinancials(row.doctorId));
    };
    const changed = treatments.filter((treatment) => !isAsShown(treatment));
    if (changed.length > 0) throw new UserFacingError(changedMeanwhileError(changed.map(({ name }) => name)));

    for (const { id, amountBefore, amountAfter } of discounted) {
      await transaction
        .updateTable('treatments')
        .set({ amount: amountAfter, updated_at: now })
        .where('id', '=', id)
        .execute();
      await transaction
        .insertInto('treatment_discounts')
        .values({
          id: createId(),
          treatment_id: id,
          type: percent === undefined ? 'absolute' : 'ratio',
          value: percent ?? roundToCents(amountBefore - amountAfter),
          created_at: now,
          updated_at: now,
        } as StoredRow<'treatment_discounts'>)
        .execute();
    }
    await renewConversions(transaction, 'treatments', stored);
  });
  return discounted;
};
