import { type RawBuilder, sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { columnIn } from '#/library/data/columnIn';
import {
  getTreatmentStatusQueryBoundary,
  treatmentStatusesPredicate,
} from '#/records/treatments/status/treatmentStatus';
import { dayRangeBounds } from '#/utils/dayRange';
import type { MemberTreatmentsFilters } from '../memberPage';
import { memberPaymentStatusSql } from './memberPaymentStatusSql';

type Condition = RawBuilder<boolean>;

/** When a treatment began, or was planned if it has not. */
export const treatmentAnchorDate = sql<string>`coalesce(treatments.starts_at, treatments.created_at)`;

/** The filters as conditions on `treatments`, and on the `commission` that is joined to it. */
export const memberTreatmentsFilterConditions = (filters: Partial<MemberTreatmentsFilters>): Condition[] => {
  const { patientIds, treatmentTypeIds, currency, statuses, paymentStatuses, dates } = filters;
  const { start, endExclusive } = dayRangeBounds(dates ?? { from: null, to: null });
  return [
    ...columnIn('treatments.patient_profile_id', patientIds),
    ...columnIn('treatments.treatment_type_id', treatmentTypeIds),
    ...(currency ? [sql<boolean>`treatments.currency = ${currency}`] : []),
    ...(statuses?.length ? [treatmentStatusesPredicate(statuses, getTreatmentStatusQueryBoundary())] : []),
    ...(paymentStatuses?.length ? [anyHolds(paymentStatuses.map((status) => memberPaymentStatusSql(status)))] : []),
    ...(start ? [sql<boolean>`${treatmentAnchorDate} >= ${start}`] : []),
    ...(endExclusive ? [sql<boolean>`${treatmentAnchorDate} < ${endExclusive}`] : []),
  ];
};
