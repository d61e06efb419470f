import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { assertOnePaymentCurrency } from '#/records/money/paymentGroups';
import type { PaymentItem } from '#/records/payments/paymentItem';
import { insertPayment, type PaymentDetails } from '#/records/payments/quickPayment/insertPayment';

type Options = PaymentDetails & {
  /** What the member gets for each treatment, handed over in a single currency. */
  treatmentAmountsById: readonly PaymentItem[];
  /** The member who is paid. */
  memberId: string;
};

/** Records a payout to a member for shares of treatments: all of it, or nothing. */
export const submitMemberQuickPayment = async (
  db: Kysely<ClinicDatabase>,
  { treatmentAmountsById: items, memberId, ...details }: Options,
) => {
  assertOnePaymentCurrency(items);
  const { organization_id: organizationId } = await db
    .selectFrom('user_organization_associations')
    .where('id', '=', memberId)
    .select('organization_id')
    .executeTakeFirstOrThrow();
  await db.transaction().execute((transaction) =>
    insertPayment(transaction, {
      ...details,
      organizationId: organizationId ?? '',
      groupKind: 'member_payout',
      rows: items.map(({ id, ...share }) => ({
        kind: 'paid_by_organization_to_organization_member',
        payee_organization_association_id: memberId,
        treatment_id: id,
        share,
      })),
    }),
  );
};
