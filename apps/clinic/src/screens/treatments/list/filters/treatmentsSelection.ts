/*
 * Converts between the filters and the flat list of pill values. Only statuses and doctors have
 * pills, so a change copies the other fields over, and filtering by teeth alone gives an empty
 * selection. Newly added, the reset value clears every field. Its mere presence must not: from
 * `['reset']`, a press on a status gives `['reset', 'status.upcoming']`, where only the status is
 * new.
 */
import { diffSelection, listOrNull, RESET_VALUE } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import { doctorsFromPillSelection, pillSelectionFromDoctors } from '#/records/treatments/filters/doctorPills';
import { EMPTY_TREATMENTS_FILTERS, type TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { pillSelectionFromStatuses, statusesFromPillSelection } from '#/records/treatments/status/treatmentStatusPills';

/** The values of the chosen pills. */
export const selectionFromFilters = (filters: TreatmentsFilters): string[] =>
  hasActiveFilters(filters)
    ? [...pillSelectionFromStatuses(filters.treatmentStatuses), ...pillSelectionFromDoctors(filters.assignedDoctorIds)]
    : [RESET_VALUE];

/** The filters after the selection of the pills changed. */
export const filtersFromSelection = (
  filters: TreatmentsFilters,
  previous: readonly string[],
  next: readonly string[],
): TreatmentsFilters =>
  diffSelection(previous, next).added.includes(RESET_VALUE)
    ? EMPTY_TREATMENTS_FILTERS
    : {
        ...filters,
        treatmentStatuses: statusesFromPillSelection(next),
        assignedDoctorIds: doctorsFromPillSelection(next),
      };

/**
 * Maps a key to itself if its field holds an array or null, otherwise to `never`, so that
 * `withList` refuses a single-valued field at compile time.
 */
type ListField = { [Key in keyof TreatmentsFilters]: TreatmentsFilters[Key] extends unknown[] | null ? Key : never };
type ListFieldName = ListField[keyof TreatmentsFilters];

/** The filters with `values` in `field`, without those that are empty. */
export const withList = <Field extends ListFieldName>(
  filters: TreatmentsFilters,
  field: Field,
  values: readonly NonNullable<TreatmentsFilters[Field]>[number][] | null,
): TreatmentsFilters => ({ ...filters, [field]: listOrNull(values?.filter(Boolean)) });
