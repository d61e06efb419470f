import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { memberCommissions } from '#/records/money/memberShare/memberCommissionSql';
import type { MemberTreatmentsFilters } from '../memberPage';
import { memberTreatmentsFilterConditions } from './memberTreatmentsFilterConditions';

export type MemberTreatmentsOptions = {
  memberId: string;
  /** Whether the member earns by the whole price, paid or not. */
  includeUnrealized: boolean;
  filters: MemberTreatmentsFilters;
};

/** What the filters ask of a member's `treatments` before any money is added up. */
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
