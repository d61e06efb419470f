import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { sql } from 'kysely';
import { watchesTables } from '../../../../library/data/LiveQuery';
import { memberCommissions } from '../../../../records/money/memberShare/memberCommissionSql';
import type { PaidBasis } from '../../accounts/balance/usePaidBasis';
import type { MemberBalanceScope } from '../memberPage';

/** Up to the end of a period, and of that what was earned and paid within it. */
export type MemberBalanceRow = {
  currency: string;
  total_share: number;
  paid: number;
  period_share: number;
  period_paid: number;
};

export const createBuildMemberBalanceQuery =
  (memberId: string, includeUnrealized: boolean, _scope: MemberBalanceScope = null, _basis: PaidBasis = 'paidAt') =>
  (db: Kysely<ClinicDatabase>) => {
    const commissions = memberCommissions(db, sql`treatments.assigned_organization_member_id = ${memberId}`, {
      includeUnrealized,
      payeeMemberId: memberId,
    });
    const share = sql<number>`sum(commission.member_share)`;
    const paid = sql<number>`sum(commission.paid_to_member)`;
    return watchesTables(
      db
        .selectFrom(commissions.as('commission'))
        .innerJoin('treatments', 'treatments.id', 'commission.treatment_id')
        .select([
          sql<string>`treatments.currency`.as('currency'),
          share.as('total_share'),
          paid.as('paid'),
          share.as('period_share'),
          paid.as('period_paid'),
        ])
        .groupBy('treatments.currency')
        .orderBy('treatments.currency'),
      ['treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
  };
