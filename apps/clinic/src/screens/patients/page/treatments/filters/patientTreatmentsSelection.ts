/*
 * Translates between the filters and one flat list of pill values, without keeping any state. Each
 * kind of filter has its own prefix, by which its values are found again in the list. Services and
 * dates have no values here and are carried over unchanged, unless everything is reset.
 */
import { diffSelection, listOrNull, RESET_VALUE, valuesAfter } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import { doctorsFromPillSelection, pillSelectionFromDoctors } from '#/records/treatments/filters/doctorPills';
import { TREATMENT_PAYMENT_STATUS_VALUES } from '#/records/treatments/filters/treatmentPaymentStatus';
import {
  EMPTY_PATIENT_TREATMENTS_FILTERS,
  type PatientTreatmentsFilters,
} from '#/records/treatments/list/patientTreatmentsFilters';
import { pillSelectionFromStatuses, statusesFromPillSelection } from '#/records/treatments/status/treatmentStatusPills';

/**
 * The pills build their values with these same prefixes, so a pill and its filter match only while
 * both sides use the constants.
 */
export const PAYMENT_PREFIX = 'pay.';
export const LABEL_PREFIX = 'label.';

type Filters = PatientTreatmentsFilters;

/** The values of the chosen pills. */
export const selectionFromFilters = (filters: Filters): string[] => [
  ...(hasActiveFilters(filters) ? [] : [RESET_VALUE]),
  ...pillSelectionFromStatuses(filters.statuses),
  ...(filters.paymentStatuses ?? []).map((status) => PAYMENT_PREFIX + status),
  ...pillSelectionFromDoctors(filters.doctorIds),
  ...(filters.labelIds ?? []).map((id) => LABEL_PREFIX + id),
];

/** The filters after the selection of the pills changed. */
export const filtersFromSelection = (
  filters: Filters,
  previous: readonly string[],
  next: readonly string[],
): Filters => {
  // Only a newly pressed reset counts. From ["reset"] to ["reset", "status.done"] just the status
  // is added, so the filter is set and not cleared.
  if (diffSelection(previous, next).added.includes(RESET_VALUE)) return EMPTY_PATIENT_TREATMENTS_FILTERS;
  return {
    ...filters,
    statuses: statusesFromPillSelection(next),
    paymentStatuses: listOrNull(
      TREATMENT_PAYMENT_STATUS_VALUES.filter((status) => next.includes(PAYMENT_PREFIX + status)),
    ),
    doctorIds: doctorsFromPillSelection(next),
    labelIds: listOrNull(valuesAfter(LABEL_PREFIX, next)),
  };
};

/**
 * Empty ids are dropped before the list is stored: ["", "a"] becomes ["a"].
 */
export const withTreatmentTypes = (filters: Filters, ids: readonly string[]): Filters => ({
  ...filters,
  treatmentTypeIds: listOrNull(ids.filter(Boolean)),
});
