import { useMemo } from 'react';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { createPersistedSortStore } from '#/library/lists/sorting/createPersistedSortStore';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import {
  type ClinicTreatmentQueryRow,
  type ClinicTreatmentRow,
  decodeClinicTreatmentRow,
} from '#/records/treatments/list/clinicTreatmentRow';
import {
  CLINIC_TREATMENTS_TABLES,
  createBuildClinicTreatmentsQuery,
} from '#/records/treatments/list/createBuildClinicTreatmentsQuery';
import { getTreatmentSortOptions, getTreatmentSortScopeKey } from '#/records/treatments/list/treatmentSorts';
import type { TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';

export const treatmentsListSortStore = createPersistedSortStore('treatments.listSortOrders.v1');

/** The sort order of the list, which is remembered separately for each set of filters. */
export const useTreatmentListSort = (filters: TreatmentsFilters) =>
  treatmentsListSortStore.useSort(getTreatmentSortScopeKey(filters), getTreatmentSortOptions(filters));

/** Memoised by row: an unchanged row stays the same object, and is not rendered again. */
const decoded = new WeakMap<object, ClinicTreatmentRow>();
const decode = (row: ClinicTreatmentQueryRow) => {
  const known = decoded.get(row) ?? decodeClinicTreatmentRow(row);
  decoded.set(row, known);
  return known;
};

type Options = { filters: TreatmentsFilters; searchText: string };

/** The parameters of the list's query. */
export const useClinicTreatmentsQuery = ({ filters, searchText }: Options) => {
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  const viewer = useTreatmentViewer();
  const { sort } = useTreatmentListSort(filters);
  return { filters, searchText, sort, organizationId, country, viewer };
};

/** The clinic's treatments as the list shows them, a page at a time. */
export const useClinicTreatments = ({ filters, searchText }: Options) => {
  const query = useClinicTreatmentsQuery({ filters, searchText });
  const { sort, organizationId, country, viewer } = query;
  // The days of the filters begin with local midnight.
  const { timeZone } = useLocale();
  const { items, ...list } = usePaginatedSearchTable({
    table: 'treatments',
    filterText: searchText,
    hasOwnSearch: true,
    keys: [organizationId, filters, sort, country, viewer, timeZone],
    buildQuery: createBuildClinicTreatmentsQuery(query),
    watchedTables: CLINIC_TREATMENTS_TABLES,
    name: 'treatments:list',
    withFilteredCount: true,
  });
  return { ...list, rows: useMemo(() => items.map(decode), [items]) };
};
