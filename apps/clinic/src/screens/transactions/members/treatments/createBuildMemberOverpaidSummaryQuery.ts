/*
 * Builds the live query behind the overpaid alert, with one row per currency. A share of 40 with
 * 45 paid out adds 1 to the count and 5 to the sum.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { watchesTables } from '#/library/data/LiveQuery';
import { type MemberTreatmentsOptions, memberTreatments } from './memberTreatments';

/** For how many treatments a member was paid more than the share, and how much too much, by currency. */
export const createBuildMemberOverpaidSummaryQuery = (
  memberId: string,
  includeUnrealized: boolean,
  filters: MemberTreatmentsOptions['filters'],
) => {
  // Replaces the chosen payment statuses but keeps the other filters. Each counted treatment is
  // thus overpaid, and the sum needs no guard against negative differences.
  const options = { memberId, includeUnrealized, filters: { ...filters, paymentStatuses: ['overpaid' as const] } };
  return (db: Kysely<ClinicDatabase>) =>
    watchesTables(
      memberTreatments(db, options)
        .select(({ fn }) => [
          'treatments.currency',
          fn.countAll<number>().as('count'),
          sql<number>`sum(commission.paid_to_member - commission.member_share)`.as('overpaid'),
        ])
        .groupBy('treatments.currency')
        .orderBy('treatments.currency'),
      ['treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
};
