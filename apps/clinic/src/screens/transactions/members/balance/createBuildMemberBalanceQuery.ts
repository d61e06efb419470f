import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { watchesTables } from '#/library/data/LiveQuery';
import { isPayoutTo } from '#/records/money/memberShare/createBuildMemberLeftQuery';
import { memberCommissions } from '#/records/money/memberShare/memberCommissionSql';
import { countedAmountSql } from '#/records/money/treatmentPaymentSql';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';
import { dayRangeBounds } from '#/utils/dayRange';
import type { MemberBalanceScope, MemberTreatmentsFilters } from '../memberPage';
import { memberTreatmentsFilterConditions, treatmentAnchorDate } from '../treatments/memberTreatmentsFilterConditions';

const NO_DAYS = { from: null, to: null };

/** The member's share of a treatment before an instant, and what had been paid of it by then. */
type Standing = { share: RawBuilder<number>; paid: RawBuilder<number> };
const NOTHING: Standing = { share: sql`0`, paid: sql`0` };
const NOW: Standing = { share: sql`commission.member_share`, paid: sql`commission.paid_to_member` };

/**
 * The part of a treatment's payouts that pays for shares earned before an instant, whenever it was paid: the oldest
 * share is paid first. What was paid beyond all shares belongs to the day on which it was paid.
 */
const coveredBy = ({ share, paid }: Standing): RawBuilder<number> =>
  sql`min(${NOW.paid}, ${share} + max(${paid} - ${NOW.share}, 0))`;

/**
 * What a member has earned and was paid, by currency. With a period, `total_share` and `paid` count everything up to
 * its end, `period_…` only what lies within it. By "paidAt", a payout belongs to the day on which it was paid, by
 * "work" to that on which the member earned what it pays for.
 */
export const createBuildMemberBalanceQuery = (
  memberId: string,
  includeUnrealized: boolean,
  scope: MemberBalanceScope = null,
  basis: PaidBasis = 'paidAt',
) => {
  const payoutFilters = scope?.tab === 'transactions' ? scope.filters : null;
  const { start, endExclusive: end } = dayRangeBounds(payoutFilters?.dates ?? NO_DAYS);
  const isPayout = isPayoutTo(memberId);

  const { paymentStatuses, ...filters }: Partial<MemberTreatmentsFilters> =
    scope?.tab === 'treatments' ? scope.filters : { ...payoutFilters, dates: NO_DAYS };
  const isListed = allHold([
    sql`treatments.assigned_organization_member_id = ${memberId}`,
    ...memberTreatmentsFilterConditions(filters),
    // Above payouts that aren't filtered by date, only treatments count for which something was paid out.
    payoutFilters && !start && !end
      ? sql`exists (select 1 from transactions as payment where payment.treatment_id = treatments.id and ${isPayout})`
      : null,
  ]);
  const hasChangedSince = (instant: string) => sql<boolean>`(${treatmentAnchorDate} >= ${instant} or exists (
    select 1 from transactions as payment where payment.treatment_id = treatments.id and payment.paid_at >= ${instant}))`;

  return (db: Kysely<ClinicDatabase>) => {
    const options = { includeUnrealized, payeeMemberId: memberId };
    /** Joins the standing before an instant. It is calculated only for treatments that have changed since. */
    const joinStanding = (name: string, instant: string | null) =>
      instant
        ? sql`left join ${memberCommissions(db, allHold([isListed, hasChangedSince(instant)]), { ...options, paidBefore: instant })}
            as ${sql.ref(name)} on ${sql.ref(`${name}.treatment_id`)} = commission.treatment_id`
        : sql``;
    const standing = (name: string): Standing => ({
      share: sql`coalesce(${sql.ref(`${name}.member_share`)}, ${NOW.share})`,
      paid: sql`coalesce(${sql.ref(`${name}.paid_to_member`)}, ${NOW.paid})`,
    });
    const atEnd = end ? standing('at_end') : NOW;
    const atStart = start ? standing('at_start') : NOTHING;
    const paidBy = basis === 'work' ? coveredBy : ({ paid }: Standing) => paid;
    const earned = sql`select commission.currency, ${atEnd.share} as share, ${paidBy(atEnd)} as paid,
        ${atStart.share} as former_share, ${start ? paidBy(atStart) : sql`0`} as former_paid
      from ${memberCommissions(db, isListed, options)} as commission
        ${joinStanding('at_end', end)} ${joinStanding('at_start', start)}
      where ${allHold(memberTreatmentsFilterConditions({ paymentStatuses }))}`;

    // Payouts for treatments that are not, or no longer, the member's, and for none at all.
    const others = sql`select coalesce(treatments.currency, payment.currency), 0, coalesce(${countedAmountSql}, 0),
        0, ${start ? sql`case when payment.paid_at < ${start} then coalesce(${countedAmountSql}, 0) else 0 end` : sql`0`}
      from transactions as payment left join treatments on treatments.id = payment.treatment_id
      where ${allHold([
        isPayout,
        sql`treatments.assigned_organization_member_id is not ${memberId}`,
        ...memberTreatmentsFilterConditions({ ...filters, currency: null }),
        filters.currency ? sql`coalesce(treatments.currency, payment.currency) = ${filters.currency}` : null,
        end ? sql`payment.paid_at < ${end}` : null,
      ])}`;

    return watchesTables(
      db
        .selectFrom(
          sql<{
            currency: string;
          }>`(${sql.join(scope?.tab === 'treatments' ? [earned] : [earned, others], sql` union all `)})`.as('counted'),
        )
        .select([
          'currency',
          sql<number>`sum(share)`.as('total_share'),
          sql<number>`sum(paid)`.as('paid'),
          sql<number>`sum(share - former_share)`.as('period_share'),
          sql<number>`sum(paid - former_paid)`.as('period_paid'),
        ])
        .where('currency', 'is not', null)
        .groupBy('currency')
        .orderBy('currency'),
      ['treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
  };
};
