import { type RawBuilder, sql } from 'kysely';
import { SETTLED_TOLERANCE } from '../../../../records/money/memberShare/memberCommissionSql';
import type { MemberPaymentStatus } from '../memberPage';

/** Sums of cents are off by less than this. */
const DECIMALS = 4;

type Paid = { share: number; paid: number };

/** How much of a share a member was paid. */
export const getMemberPaymentStatus = ({ share, paid }: Paid): MemberPaymentStatus => {
  const left = Number((share - paid).toFixed(DECIMALS));
  if (left > 0) return paid < SETTLED_TOLERANCE ? 'unpaid' : 'partially-paid';
  return left > -SETTLED_TOLERANCE ? 'fully-paid' : 'overpaid';
};

/** The same as SQL: whether it is this one. */
export const memberPaymentStatusSql = (
  status: MemberPaymentStatus,
  { share, paid }: { [Amount in keyof Paid]: RawBuilder<number> },
): RawBuilder<boolean> => {
  const left = sql`round(${share} - ${paid}, ${sql.lit(DECIMALS)})`;
  const tolerance = sql.lit(SETTLED_TOLERANCE);
  switch (status) {
    case 'unpaid':
      return sql`(${left} > 0 and ${paid} < ${tolerance})`;
    case 'partially-paid':
      return sql`(${left} > 0 and ${paid} >= ${tolerance})`;
    case 'fully-paid':
      return sql`(${left} <= 0 and ${left} > -${tolerance})`;
    case 'overpaid':
      return sql`(${left} <= -${tolerance})`;
  }
};
