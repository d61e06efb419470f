/*
 * Writes a lab payment as one group with an expense transaction for each piece of work. Treatment,
 * patient and organization are read from the database by the work's id, inside the same
 * transaction as the inserts, so an error at either step rolls everything back.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { assertOnePaymentCurrency } from '#/records/money/paymentGroups';
import type { PaymentItem } from '#/records/payments/paymentItem';
import { insertPayment, type PaymentDetails } from '#/records/payments/quickPayment/insertPayment';
import { UserFacingError } from '#/utils/UserFacingError';

const LAB_WORK_GONE_ERROR = 'لم تُسجَّل الدفعة: حُذف عمل مخبري منها في هذه الأثناء، أو لم يعد متاحًا لك.';

/** What is paid for each piece of lab work, handed over in a single currency. */
type Options = PaymentDetails & { itemAmountsById: readonly PaymentItem[] };

/** Records what a lab was paid for its work: all of it, or nothing. */
export const submitLabQuickPayment = async (
  db: Kysely<ClinicDatabase>,
  { itemAmountsById: items, ...details }: Options,
) => {
  // Returning here leaves no empty group behind, and ensures that `works[0]` exists further down.
  if (items.length === 0) return;
  assertOnePaymentCurrency(items);
  await db.transaction().execute(async (transaction) => {
    // `Promise.all` keeps the order of `items`, so `works[index]` below is the work of the item at
    // that index.
    const works = await Promise.all(
      items.map(({ id }) =>
        transaction
          .selectFrom('lab_work_items')
          .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
          .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
          .where('lab_work_items.id', '=', id)
          .select(['treatment_id', 'patient_profile_id', 'organization_id'])
          .executeTakeFirstOrThrow(() => new UserFacingError(LAB_WORK_GONE_ERROR)),
      ),
    );
    // The whole payment takes the organization of the first work, so callers must pass work of a
    // single organization.
    await insertPayment(transaction, {
      ...details,
      organizationId: works[0]?.organization_id ?? '',
      groupKind: 'lab_payment',
      rows: items.map(({ id, ...share }, index) => ({
        kind: 'paid_by_organization_as_expense',
        lab_work_item_id: id,
        treatment_id: works[index]?.treatment_id,
        patient_profile_id: works[index]?.patient_profile_id,
        share,
      })),
    });
  });
};
