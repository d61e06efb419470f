/*
 * Turns the filters chosen for a lab's work into SQL conditions, which `labWorkItems` adds one by
 * one, so an item must meet all of them. Within one list, a single matching value is enough. The
 * payment status isn't read from a column: it follows from comparing what was paid with the cost,
 * within a tolerance.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { type RawBuilder, sql } from 'kysely';
import { anyHolds } from '#/library/data/anyHolds';
import { columnIn } from '#/library/data/columnIn';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import { SETTLED_TOLERANCE } from '#/records/money/memberShare/memberCommissionSql';
import { type DayRange, dayRangeBounds } from '#/utils/dayRange';
import type { LabWorkStatus } from '../labWorkStatus';

/**
 * A status added here also needs a label and a condition, since both records below must have every
 * status as a key.
 */
export const LAB_PAYMENT_STATUSES = ['unpaid', 'partially-paid', 'fully-paid', 'overpaid'] as const;
export type LabPaymentStatus = (typeof LAB_PAYMENT_STATUSES)[number];

export const LAB_PAYMENT_STATUS_LABELS: Readonly<Record<LabPaymentStatus, string>> = {
  unpaid: 'غير مدفوع',
  'partially-paid': 'مدفوع جزئيًا',
  'fully-paid': 'مدفوع بالكامل',
  overpaid: 'مدفوع بزيادة',
};

/** The filters of a lab's work. Null, missing and empty values filter nothing. */
export type LabWorkItemsFilters = {
  patientIds?: readonly (string | null)[] | null;
  /** The names of the items, not ids of services. */
  services?: readonly string[] | null;
  doctorIds?: readonly (string | null)[] | null;
  statuses?: readonly LabWorkStatus[] | null;
  paymentStatuses?: readonly LabPaymentStatus[] | null;
  /** The days on which the items were created. */
  dates?: DayRange;
  currency?: Enum<'Currency'> | null;
};

type Condition = RawBuilder<boolean>;

/**
 * A missing cost counts as 0. With nothing paid, such an item isn't unpaid, as 0 < min(tolerance,
 * 0) is false; it is fully paid, as the difference is 0.
 */
const cost = sql<number>`coalesce(lab_work_items.amount, 0)`;
const paid = labPaidPerItem();
const tolerance = sql.lit(SETTLED_TOLERANCE);

/** Each condition contains `paid` only once, so that the payments are summed only once. */
const isPaidAs: Readonly<Record<LabPaymentStatus, Condition>> = {
  unpaid: sql`${paid} < min(${tolerance}, ${cost})`,
  'partially-paid': sql`${paid} between ${tolerance} and round(${cost} - ${tolerance}, 4)`,
  'fully-paid': sql`round(${paid} - ${cost}, 4) between 0 and ${tolerance} - 0.0001`,
  overpaid: sql`round(${paid} - ${cost}, 4) >= ${tolerance}`,
};

/** The conditions for `lab_work_items`, joined with `treatments`. */
export const labWorkItemsFilterConditions = (filters: LabWorkItemsFilters): Condition[] => {
  // Either bound can be missing on its own, and then adds no condition. The end is compared with
  // `<`, so the last chosen day counts in full.
  const { start = null, endExclusive = null } = filters.dates ? dayRangeBounds(filters.dates) : {};
  // An empty list of payment statuses must add no condition at all, hence the check of its length.
  // Several are joined by `anyHolds`: overpaid and unpaid together find items that are either.
  return [
    ...columnIn('treatments.patient_profile_id', filters.patientIds),
    ...columnIn('lab_work_items.name', filters.services),
    ...columnIn('treatments.assigned_organization_member_id', filters.doctorIds),
    ...columnIn('lab_work_items.status', filters.statuses),
    ...(filters.paymentStatuses?.length ? [anyHolds(filters.paymentStatuses.map((status) => isPaidAs[status]))] : []),
    ...(start ? [sql<boolean>`lab_work_items.created_at >= ${start}`] : []),
    ...(endExclusive ? [sql<boolean>`lab_work_items.created_at < ${endExclusive}`] : []),
    ...(filters.currency ? [sql<boolean>`lab_work_items.currency = ${filters.currency}`] : []),
  ];
};
