import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { among } from '#/library/data/among';
import { watchesTables } from '#/library/data/LiveQuery';
import { countedAmountSql } from '../treatmentPaymentSql';
import { memberCommissions } from './memberCommissionSql';

/** Whether a row `payment` is a payout to the member. */
export const isPayoutTo = (memberId: string): RawBuilder<boolean> | null =>
  allHold([
    sql`payment.payee_organization_association_id = ${memberId}`,
    sql`payment.kind in ${among(MEMBER_PAYMENT_KINDS)} and payment.paid_at is not null`,
  ]);

/** The amounts that the clinic still owes a member, by currency; negative if the member was overpaid. */
export const createBuildMemberLeftQuery =
  (memberId: string, includeUnrealized = false) =>
  (db: Kysely<ClinicDatabase>) => {
    const isOwn = sql<boolean>`treatments.assigned_organization_member_id = ${memberId}`;
    const earned = sql`select currency, member_share - paid_to_member as amount
      from ${memberCommissions(db, isOwn, { includeUnrealized, payeeMemberId: memberId })}`;
    // Payouts without a treatment, or for treatments that are not, or no longer, the member's.
    const others = sql`select coalesce(treatments.currency, payment.currency), -coalesce(${countedAmountSql}, 0)
      from transactions as payment left join treatments on treatments.id = payment.treatment_id
      where ${allHold([isPayoutTo(memberId), sql`treatments.assigned_organization_member_id is not ${memberId}`])}`;
    return watchesTables(
      db
        .selectFrom(sql<{ currency: string }>`(${earned} union all ${others})`.as('counted'))
        .select(['currency', sql<number>`sum(amount)`.as('left')])
        .where('currency', 'is not', null)
        .groupBy('currency')
        .orderBy('currency'),
      ['treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
  };
