import { getSortScopeKey, resolveSort, type SortSelection } from '#/library/lists/sorting/sortSelections';
import type { TreatmentsFilters } from './treatmentsFilters';

export const TREATMENT_SORT_KEYS = [
  'recentlyAdded',
  'oldestAdded',
  'recentlyStarted',
  'oldestStarted',
  'recentlyUpdated',
] as const;
export type TreatmentSortKey = (typeof TREATMENT_SORT_KEYS)[number];

export const TREATMENT_SORT_LABELS: Readonly<Record<TreatmentSortKey, string>> = {
  recentlyAdded: 'الأحدث إضافةً أولًا',
  oldestAdded: 'الأقدم إضافةً أولًا',
  recentlyStarted: 'الأحدث بدءًا أولًا',
  oldestStarted: 'الأقدم بدءًا أولًا',
  recentlyUpdated: 'الأحدث تعديلًا أولًا',
};

const BY_START: readonly TreatmentSortKey[] = [
  'recentlyStarted',
  'oldestStarted',
  'recentlyAdded',
  'oldestAdded',
  'recentlyUpdated',
];

/** The available sorts, the default first. With a filter by start, the list is sorted by start by default. */
export const getTreatmentSortOptions = ({ startDate, endDate }: TreatmentsFilters): readonly TreatmentSortKey[] =>
  startDate || endDate ? BY_START : TREATMENT_SORT_KEYS;

export const resolveTreatmentSort = (filters: TreatmentsFilters, selection: SortSelection<TreatmentSortKey>) =>
  resolveSort(getTreatmentSortOptions(filters), selection);

/** The key under which the chosen sort is remembered for these filters. */
export const getTreatmentSortScopeKey = (filters: TreatmentsFilters) => getSortScopeKey(filters);
