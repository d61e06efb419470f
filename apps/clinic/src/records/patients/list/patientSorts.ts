/*
 * Decides which sort orders the patients' list offers for the active filters, and resolves the
 * user's selection among them. `getAutoSort` and `resolveSort` both start from `getSortOptions`,
 * so a selection is resolved against the orders that fit the current filters.
 */
import {
  AUTO_SORT,
  getSortScopeKey as getScopeKey,
  resolveSort as resolveAmong,
  type SortSelection,
} from '#/library/lists/sorting/sortSelections';
import type { PatientFilters } from './patientFilters';

export const PATIENT_SORT_KEYS = [
  'recentlyUpdated',
  'recentlyAdded',
  'oldestAdded',
  'largestOutstanding',
  'oldestTreatmentEnd',
  'newestTreatmentEnd',
  'earliestAppointment',
] as const;
export type PatientSortKey = (typeof PATIENT_SORT_KEYS)[number];

/**
 * The record type makes the compiler demand a label for each new sort key.
 */
export const PATIENT_SORT_LABELS: Readonly<Record<PatientSortKey, string>> = {
  recentlyUpdated: 'الأحدث تعديلًا أولًا',
  recentlyAdded: 'الأحدث إضافةً أولًا',
  oldestAdded: 'الأقدم إضافةً أولًا',
  largestOutstanding: 'الأكبر مبلغًا أولًا',
  oldestTreatmentEnd: 'الأقدم إنهاءً للمعالجات أولًا',
  newestTreatmentEnd: 'الأحدث إنهاءً للمعالجات أولًا',
  earliestAppointment: 'الأبكر موعدًا أولًا',
};

/**
 * The order of the checks matters: with both filters set, `overdue` decides. The first entry of
 * each list is the default, so reordering a list changes how patients are sorted at first.
 */
const offered = ({ overdue, treatmentCompleted }: PatientFilters): readonly PatientSortKey[] => {
  if (overdue) return ['largestOutstanding', 'oldestTreatmentEnd', 'newestTreatmentEnd'];
  if (treatmentCompleted) return ['recentlyUpdated', 'oldestTreatmentEnd', 'newestTreatmentEnd'];
  return ['recentlyUpdated', 'recentlyAdded', 'oldestAdded'];
};

/** The sort orders that make sense with the filters; the first is the default. */
export const getSortOptions = (filters: PatientFilters): readonly PatientSortKey[] =>
  filters.today || filters.thisWeek || filters.nextWeek
    ? [...offered(filters), 'earliestAppointment']
    : offered(filters);

/**
 * The appointment order is appended last and never becomes the default: `overdue` with `thisWeek`
 * offers four orders and still starts with `largestOutstanding`.
 */
export const getAutoSort = (filters: PatientFilters) => resolveAmong(getSortOptions(filters), AUTO_SORT);

export const resolveSort = (filters: PatientFilters, selection: SortSelection<PatientSortKey>) =>
  resolveAmong(getSortOptions(filters), selection);

/**
 * `clear` only states that no filter is active, so it is kept out of the key.
 */
export const getSortScopeKey = (filters: PatientFilters) => getScopeKey(filters, { ignoreKeys: ['clear'] });
