import { LEAST_AMOUNT } from '@quorvelane/domain/transactionKinds';
import { type RawBuilder, sql } from 'kysely';
import { remainingAmountSql } from '#/records/money/treatmentPaymentSql';
import type { TreatmentPaymentStatus } from '../filters/treatmentPaymentStatus';
import type { TreatmentStatus } from '../status/treatmentStatus';

/** The filters of a patient's treatments; null means no filter. */
export type PatientTreatmentsFilters = {
  statuses: readonly TreatmentStatus[] | null;
  treatmentTypeIds: readonly string[] | null;
  /** The first and the last day on which a treatment may have started, each as its local midnight. */
  startDate: string | null;
  endDate: string | null;
  paymentStatuses: readonly TreatmentPaymentStatus[] | null;
  /** A null in the list stands for treatments without a doctor. */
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

const LEAST = sql.lit(LEAST_AMOUNT);

/** `getTreatmentPaymentState` as an SQL condition. */
export const paymentStatusPredicate = (status: TreatmentPaymentStatus): RawBuilder<boolean> => {
  const price = sql`coalesce(treatments.amount, 0)`;
  const remaining = sql`coalesce(${remainingAmountSql}, 0)`;
  const isOwed = sql`${price} >= ${LEAST} and ${remaining} >= ${LEAST}`;
  switch (status) {
    case 'overpaid':
      return sql`(${remaining} <= -${LEAST})`;
    case 'paid':
      return sql`(${remaining} > -${LEAST} and not (${isOwed}))`;
    case 'unpaid':
      return sql`(${isOwed} and ${price} - ${remaining} < ${LEAST})`;
    case 'partial':
      return sql`(${isOwed} and ${price} - ${remaining} >= ${LEAST})`;
  }
};
