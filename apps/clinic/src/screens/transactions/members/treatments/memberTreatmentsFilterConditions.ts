import { type RawBuilder, sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { columnIn } from '#/library/data/columnIn';
import { SETTLED_TOLERANCE } from '#/records/money/memberShare/memberCommissionSql';
import { NOW, treatmentStatusesPredicate } from '#/records/treatments/status/treatmentStatus';
import { dayRangeBounds } from '#/utils/dayRange';
import type { MemberPaymentStatus, MemberTreatmentsFilters } from '../memberPage';

type Condition = RawBuilder<boolean>;

/** When a treatment began, or was planned if it has not. */
export const treatmentAnchorDate = sql<string>`coalesce(treatments.starts_at, treatments.created_at)`;

const paid = sql.ref('commission.paid_to_member');
// Cents don't add up exactly: three payments may come to 79.99999999999999.
const left = sql`round(commission.member_share - ${paid}, 4)`;
const tolerance = sql.lit(SETTLED_TOLERANCE);

/** The condition for shares that have this payment status. */
const memberPaymentStatusSql = (status: MemberPaymentStatus): Condition => {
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

/** The filters as conditions on `treatments`, and on the `commission` that is joined to it. */
export const memberTreatmentsFilterConditions = (filters: Partial<MemberTreatmentsFilters>): Condition[] => {
  const { patientIds, treatmentTypeIds, currency, statuses, paymentStatuses, dates } = filters;
  const { start, endExclusive } = dayRangeBounds(dates ?? { from: null, to: null });
  return [
    ...columnIn('treatments.patient_profile_id', patientIds),
    ...columnIn('treatments.treatment_type_id', treatmentTypeIds),
    ...(currency ? [sql<boolean>`treatments.currency = ${currency}`] : []),
    ...(statuses?.length ? [treatmentStatusesPredicate(statuses, NOW)] : []),
    ...(paymentStatuses?.length ? [anyHolds(paymentStatuses.map((status) => memberPaymentStatusSql(status)))] : []),
    ...(start ? [sql<boolean>`${treatmentAnchorDate} >= ${start}`] : []),
    ...(endExclusive ? [sql<boolean>`${treatmentAnchorDate} < ${endExclusive}`] : []),
  ];
};
