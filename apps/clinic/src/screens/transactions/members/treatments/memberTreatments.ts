import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { memberCommissions } from '#/records/money/memberShare/memberCommissionSql';
import type { MemberTreatmentsFilters } from '../memberPage';
import { memberTreatmentsFilterConditions } from './memberTreatmentsFilterConditions';

export type MemberTreatmentsOptions = {
  memberId: string;
  /** Whether the share is based on the whole price, also on what the patient has not paid yet. */
  includeUnrealized: boolean;
  filters: MemberTreatmentsFilters;
};

/** All filters that need no sums of money, as a condition on `treatments`. */
export const isMemberTreatment = ({ memberId, filters }: Omit<MemberTreatmentsOptions, 'includeUnrealized'>) =>
  allHold([
    sql`treatments.assigned_organization_member_id = ${memberId}`,
    ...memberTreatmentsFilterConditions({ ...filters, paymentStatuses: null }),
  ]);

/**
 * A member's treatments that the filters leave, each beside its `commission`.
 *
 *     memberTreatments(db, options).select(['treatments.currency', sql`sum(commission.member_share)`.as('share')])
 */
export const memberTreatments = (db: Kysely<ClinicDatabase>, options: MemberTreatmentsOptions) => {
  const { memberId, includeUnrealized, filters } = options;
  const commissions = memberCommissions(db, isMemberTreatment(options), { includeUnrealized, payeeMemberId: memberId });
  let rows = db
    .selectFrom(commissions.as('commission'))
    .innerJoin('treatments', 'treatments.id', 'commission.treatment_id');
  const { paymentStatuses } = filters;
  for (const condition of memberTreatmentsFilterConditions({ paymentStatuses })) rows = rows.where(condition);
  return rows;
};
