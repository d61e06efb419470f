import { type RawBuilder, sql } from 'kysely';
import { SETTLED_TOLERANCE } from '#/records/money/memberShare/memberCommissionSql';
import type { MemberPaymentStatus } from '../memberPage';

const paid = sql.ref('commission.paid_to_member');
// Cents don't add up exactly: three payments may come to 79.99999999999999.
const left = sql`round(commission.member_share - ${paid}, 4)`;
const tolerance = sql.lit(SETTLED_TOLERANCE);

/** The condition for shares that have this payment status. */
export const memberPaymentStatusSql = (status: MemberPaymentStatus): RawBuilder<boolean> => {
  switch (status) {
    case 'unpaid':
      return sql`(${left} > 0 and ${paid} < ${tolerance})`;
    case 'partially-paid':
      return sql`(${left} > 0 and ${paid} >= ${tolerance})`;
    case 'fully-paid':
      return sql`(${left} <= 0 and ${left} > -${tolerance})`;
    case 'overpaid':
      return sql`${left} <= -${tolerance}`;
  }
};
