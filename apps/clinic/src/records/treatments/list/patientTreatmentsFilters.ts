import { type RawBuilder, sql } from 'kysely';
import { remainingAmountSql } from '../../money/treatmentPaymentSql';
import type { TreatmentStatus } from '../treatmentStatus';

export type TreatmentPaymentStatus = 'unpaid' | 'partial' | 'paid' | 'overpaid';

/** What narrows a patient's treatments; null leaves a field out. */
export type PatientTreatmentsFilters = {
  statuses: readonly TreatmentStatus[] | null;
  treatmentTypeIds: readonly string[] | null;
  /** Local midnights of the first and the last day on which a treatment may have begun. */
  startDate: string | null;
  endDate: string | null;
  paymentStatuses: readonly TreatmentPaymentStatus[] | null;
  /** Null among them: nobody is assigned. */
  doctorIds: readonly (string | null)[] | null;
  labelIds: readonly string[] | null;
};

export const EMPTY_PATIENT_TREATMENTS_FILTERS: PatientTreatmentsFilters = {
  statuses: null,
  treatmentTypeIds: null,
  startDate: null,
  endDate: null,
  paymentStatuses: null,
  doctorIds: null,
  labelIds: null,
};

/** Less shows as 0.00. */
const LEAST_AMOUNT = sql.lit(0.005);

/** The states of `getTreatmentPaymentState`, asked of stored rows. */
export const paymentStatusPredicate = (status: TreatmentPaymentStatus): RawBuilder<boolean> => {
  const price = sql`coalesce(treatments.amount, 0)`;
  const remaining = sql`coalesce(${remainingAmountSql}, 0)`;
  const isOwed = sql`${price} >= ${LEAST_AMOUNT} and ${remaining} >= ${LEAST_AMOUNT}`;
  switch (status) {
    case 'overpaid':
      return sql`(${remaining} <= -${LEAST_AMOUNT})`;
    case 'paid':
      return sql`(${remaining} > -${LEAST_AMOUNT} and not (${isOwed}))`;
    case 'unpaid':
      return sql`(${isOwed} and ${price} - ${remaining} < ${LEAST_AMOUNT})`;
    case 'partial':
      return sql`(${isOwed} and ${price} - ${remaining} >= ${LEAST_AMOUNT})`;
  }
};
