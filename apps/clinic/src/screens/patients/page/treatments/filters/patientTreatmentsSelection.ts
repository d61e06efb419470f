import { diffSelection } from '../../../../../library/lists/selections';
import { hasActiveFilters } from '../../../../../library/lists/urlState/hasActiveFilters';
import { TREATMENT_PAYMENT_STATUS_VALUES } from '../../../../../records/treatments/filters/treatmentPaymentStatus';
import {
  EMPTY_PATIENT_TREATMENTS_FILTERS,
  type PatientTreatmentsFilters,
} from '../../../../../records/treatments/list/patientTreatmentsFilters';
import {
  pillSelectionFromStatuses,
  statusesFromPillSelection,
} from '../../../../../records/treatments/status/treatmentStatusPills';
import { instantsOfRange, type PlainDate, plainDateFromStored } from '../../../../../utils/plainDates';

/** Means that nothing is narrowed, and brings that about. */
export const RESET_VALUE = 'reset';
export const PAYMENT_PREFIX = 'pay.';
export const DOCTOR_PREFIX = 'doctor.';
export const NO_DOCTOR_VALUE = `${DOCTOR_PREFIX}__none__`;
export const LABEL_PREFIX = 'label.';

type Filters = PatientTreatmentsFilters;
const listOrNull = <Item>(items: readonly Item[]) => (items.length > 0 ? items : null);

/** The pills that show as chosen. */
export const selectionFromFilters = (filters: Filters): string[] => [
  ...(hasActiveFilters(filters) ? [] : [RESET_VALUE]),
  ...pillSelectionFromStatuses(filters.statuses),
  ...(filters.paymentStatuses ?? []).map((status) => PAYMENT_PREFIX + status),
  ...(filters.doctorIds ?? []).map((id) => (id === null ? NO_DOCTOR_VALUE : DOCTOR_PREFIX + id)),
  ...(filters.labelIds ?? []).map((id) => LABEL_PREFIX + id),
];

/** The filters after the selection of the pills changed. */
export const filtersFromSelection = (
  filters: Filters,
  previous: readonly string[],
  next: readonly string[],
): Filters => {
  if (diffSelection(previous, next).added.includes(RESET_VALUE)) return EMPTY_PATIENT_TREATMENTS_FILTERS;
  const after = (prefix: string) =>
    next.filter((value) => value.startsWith(prefix)).map((value) => value.slice(prefix.length));
  const doctorIds = after(DOCTOR_PREFIX).map((id) => (DOCTOR_PREFIX + id === NO_DOCTOR_VALUE ? null : id));
  return {
    ...filters,
    statuses: statusesFromPillSelection(next),
    paymentStatuses: listOrNull(
      TREATMENT_PAYMENT_STATUS_VALUES.filter((status) => next.includes(PAYMENT_PREFIX + status)),
    ),
    doctorIds: listOrNull(doctorIds),
    labelIds: listOrNull(after(LABEL_PREFIX)),
  };
};

type Days = { start: PlainDate; end: PlainDate };

/** The days on which the treatments began; null unless both are set. */
export const startDateRange = ({ startDate, endDate }: Filters): Days | null => {
  const [start, end] = [plainDateFromStored(startDate), plainDateFromStored(endDate)];
  return start && end && { start, end };
};

export const withStartDateRange = (filters: Filters, range: Days | null): Filters => {
  const { start, end } = instantsOfRange(range);
  return { ...filters, startDate: start, endDate: end };
};

export const withTreatmentTypes = (filters: Filters, ids: readonly string[]): Filters => ({
  ...filters,
  treatmentTypeIds: listOrNull(ids.filter(Boolean)),
});
